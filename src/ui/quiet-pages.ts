/** Pages with a camera, which have a capsule of their own. */
const CAMERA = ['scan', 'scan-away', 'scan-box'];
const SIGNING_IN = ['login', 'kid-entry', 'child-ready'];

const oneOf = (names: string[]) => {
  const pages = new Set(names);
  return (route: string): boolean => pages.has(route.split('/')[0]!);
};

/** Nobody is interrupted while scanning or reading together. */
export const isCapturePage = oneOf([...CAMERA, 'coread']);

/** No capsule of the app lies over these. */
export const isCapsuleFree = oneOf([...CAMERA, ...SIGNING_IN]);

/** Nobody is called away from these to the inbox, nor back to it. */
export const takesNoInbox = oneOf([...CAMERA, 'coread', ...SIGNING_IN]);
