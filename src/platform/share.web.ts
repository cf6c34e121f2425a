/** Hands a file to another app, or saves it where the browser has nobody to hand it to. */
export async function shareFile(uri: string, mimeType: string): Promise<boolean> {
  const name = `wrenfold.${mimeType.split('/').pop()}`;
  const file = new File([await (await fetch(uri)).blob()], name, { type: mimeType });
  if (navigator.canShare?.({ files: [file] })) {
    await navigator.share({ files: [file] }).catch((error: Error) => {
      // Nobody was chosen: that is an answer too.
      if (error.name !== 'AbortError') throw error;
    });
    return true;
  }
  const link = document.createElement('a');
  link.href = uri;
  link.download = name;
  link.click();
  return true;
}
