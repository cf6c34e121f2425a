/** One of the app's own folders. All paths are relative to it, such as `covers/a.jpg`. */
export interface Folder {
  /** An address that an image can show, or null when there is no such file. */
  uri(path: string): Promise<string | null>;
  /** The bytes as base64 text; null only when there is no such file. */
  read(path: string): Promise<string | null>;
  /** Creates missing folders and replaces what was there. */
  write(path: string, base64: string): Promise<void>;
  writeText(path: string, text: string): Promise<void>;
  copy(from: string, to: string): Promise<void>;
  /**
   * The names of the files in the folder `path` that were written before `time`. Browsers don't
   * know when that was, and return none.
   */
  namesBefore(path: string, time: number): Promise<string[]>;
  /** Removes a file, or a folder with all that is in it. */
  remove(path: string): Promise<void>;
}
