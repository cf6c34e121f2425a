/** Thrown when a file is broken, or isn't a picture at all. */
export class UnreadablePicture extends Error {}
