import { requireOptionalNativeModule } from 'expo';

import { type CoverOcr } from './cover-ocr-types';

export type * from './cover-ocr-types';

/** Not every build carries it. */
export const coverOcr = requireOptionalNativeModule<CoverOcr>('CoverOcr');
