/** What the device can do with the photo of a cover, without the service. */
export interface CoverOcr {
  /**
   * Cuts out what lies between four corners (x and y of each, from 0 to 1) and straightens it.
   * Returns the new picture's address.
   */
  rectifyQuad?: (uri: string, corners: number[]) => Promise<string | null | undefined>;
  recognize?: (uri: string) => Promise<string | string[] | null | undefined>;
}
