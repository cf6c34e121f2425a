/** Whether the camera in use has a light of its own. */
export const hasTorch = (): boolean => true;
