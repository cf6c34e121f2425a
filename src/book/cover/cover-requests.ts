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
  /** None while the photo is being taken and prepared. */
  source: CropSource | null;
  from: PhotoOrigin;
  /** The family's own cover is cut anew. */
  isReEdit: boolean;
  /** Everybody's cover is wrong, and this is what the user says about it. */
  report: { note: string } | null;
}

/** Why does the new cover take the old one's place? */
export interface CoverWhyRequest {
  source: CropSource;
  crop: CoverCrop;
  from: PhotoOrigin;
  preview: string | null;
}
