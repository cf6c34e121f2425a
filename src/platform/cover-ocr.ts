import { requireOptionalNativeModule } from 'expo';

/** What a build of the app may be able to do with the photo of a cover, without the service. */
interface CoverOcr {
  /**
   * Cuts out what lies between four corners (x and y of each, from 0 to 1) and straightens it.
   * Returns the new picture's address.
   */
  rectifyQuad?: (uri: string, corners: number[]) => Promise<string | null | undefined>;
  recognize?: (uri: string) => Promise<string | string[] | null | undefined>;
}

/** Null in browsers, and in builds of the app without this native module. */
export const coverOcr = requireOptionalNativeModule<CoverOcr>('CoverOcr');
