import { requireOptionalNativeModule } from 'expo';

import { type CoverOcr } from './cover-ocr-types';

export type * from './cover-ocr-types';

/** Null in builds of the app without this native module. */
export const coverOcr = requireOptionalNativeModule<CoverOcr>('CoverOcr');
