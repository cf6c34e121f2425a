/** Phones lock whether or not a camera is open, so its picture needs no rest. */
export const useCameraRest = () => ({
  rests: false,
  wake: (): void => {},
  noteCode: (_code: string): void => {},
});
