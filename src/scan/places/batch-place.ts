import { type SpotRegion } from '@/lib/spot-region';
import { type PhotoSource } from '@/platform/photo-source';

/** Where the books of a batch go. */
export interface BatchPlace {
  id: string;
  name: string;
  kind: 'home' | 'lender';
  thumb: PhotoSource | null;
  /** For places at home: the spot on the photo, the photo and the bookcase. */
  region?: SpotRegion | null;
  photoKey?: string;
  shelfId?: string;
}
