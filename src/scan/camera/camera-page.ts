import { type CoverFrameRect } from '@/jobs/scan-pictures';
import { type Shutter } from '@/ui/camera';

import { type BannerContent } from './scan-banner';

/** The parts of a drawn page that are needed to take photos. */
export interface PageViews {
  camera: () => Shutter | null;
  /** Where the cover frame lies on the camera's picture. */
  coverFrame: () => Promise<CoverFrameRect | null>;
}

export const NO_VIEWS: PageViews = { camera: () => null, coverFrame: async () => null };

/** What a page with the camera provides, so that it can show banners and take photos. */
export interface CameraPage {
  put: (change: { banner?: BannerContent | null; busy?: string | null }) => void;
  /** Runs while a banner is shown. */
  bannerTimer: ReturnType<typeof setTimeout> | undefined;
  /** Notices that are shown once the current banner has gone. */
  waitingNotices: BannerContent[];
  views: PageViews;
  /** A photo is being taken. */
  isCapturing: boolean;
}
