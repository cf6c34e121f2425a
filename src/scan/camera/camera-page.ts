import { type CoverFrameRect } from '@/jobs/scan-pictures';
import { type Shutter } from '@/ui/camera';

import { type BannerContent } from './scan-banner';

/** What a drawn page lends to those who take photos for it. */
export interface PageViews {
  camera: () => Shutter | null;
  /** Where the cover frame lies on the camera's picture. */
  coverFrame: () => Promise<CoverFrameRect | null>;
}

export const NO_VIEWS: PageViews = { camera: () => null, coverFrame: async () => null };

/** A page with the camera, as those see it who speak on it and take its photos. */
export interface CameraPage {
  put: (change: { banner?: BannerContent | null; busy?: string | null }) => void;
  /** Runs while a banner is shown. */
  bannerTimer: ReturnType<typeof setTimeout> | undefined;
  /** News from elsewhere that wait for the banner in front to end. */
  waitingNotices: BannerContent[];
  views: PageViews;
  /** A photo is being taken. */
  isCapturing: boolean;
}
