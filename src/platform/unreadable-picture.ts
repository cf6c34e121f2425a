/** What should be a picture is none, or a broken one. */
export class UnreadablePicture extends Error {}
