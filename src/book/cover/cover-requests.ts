import { type PhotoOrigin } from '@/platform/picker';

import { type CornerQuad, type CoverCrop } from './crop-quad';

/** The photo that a cover is cut from. */
export interface CropSource {
  uri: string;
  /** In pixels. */
  width: number;
  height: number;
  /** The corners that were chosen last time. */
  initialQuad?: CornerQuad;
}

export interface CropRequest {
  /** Null while the photo is being taken and prepared. */
  source: CropSource | null;
  from: PhotoOrigin;
  /** The family cuts its own cover again. */
  isReEdit: boolean;
  /** The user's words about the catalogue's cover, if that is wrong; otherwise null. */
  report: { note: string } | null;
}

/** For the sheet that asks why the new cover takes the old one's place. */
export interface CoverWhyRequest {
  source: CropSource;
  crop: CoverCrop;
  from: PhotoOrigin;
  preview: string | null;
}
