/** Hands a file to another app, or saves it where the browser has nobody to hand it to. */
export async function shareFile(
  uri: string,
  mimeType: string,
  name = `wrenfold.${mimeType.split('/').pop()}`,
): Promise<boolean> {
  const file = new File([await (await fetch(uri)).blob()], name, { type: mimeType });
  if (navigator.canShare?.({ files: [file] })) {
    try {
      await navigator.share({ files: [file] });
      return true;
    } catch (error) {
      const { name: why } = error as Error;
      // Nobody was chosen: that is an answer too.
      if (why === 'AbortError') return true;
      // The file took so long that the browser has forgotten the tap.
      if (why !== 'NotAllowedError') throw error;
    }
  }
  const link = document.createElement('a');
  link.href = uri;
  link.download = name;
  link.click();
  return true;
}
