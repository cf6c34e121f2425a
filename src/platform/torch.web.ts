/** Whether the camera in use has a light of its own, which few browsers can turn on. */
export function hasTorch(): boolean {
  const stream = document.querySelector('video')?.srcObject as MediaStream | null | undefined;
  const track = stream?.getVideoTracks()[0];
  return Boolean((track?.getCapabilities?.() as { torch?: boolean } | undefined)?.torch);
}
