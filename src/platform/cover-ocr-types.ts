/** What the device itself can do with the photo of a cover. */
export interface CoverOcr {
  /** Gives a new picture of what lies between four corners; x and y of each, from 0 to 1. */
  rectifyQuad?: (uri: string, corners: number[]) => Promise<string | null | undefined>;
  recognize?: (uri: string) => Promise<string | string[] | null | undefined>;
}
