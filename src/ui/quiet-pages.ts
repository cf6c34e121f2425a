/** Pages with a camera, which have a capsule of their own. */
const CAMERA = ['scan', 'scan-away', 'scan-box'];
const SIGNING_IN = ['login', 'kid-entry', 'child-ready'];

const oneOf = (names: string[]) => {
  const pages = new Set(names);
  return (route: string): boolean => pages.has(route.split('/')[0]!);
};

/** The scanning pages and the reading mode, where nobody is to be interrupted. */
export const isCapturePage = oneOf([...CAMERA, 'coread']);

/** Pages that don't show the app's usual capsule. */
export const isCapsuleFree = oneOf([...CAMERA, ...SIGNING_IN]);

/** Pages on which the inbox doesn't open when the user comes back from a notification. */
export const takesNoInbox = oneOf([...CAMERA, 'coread', ...SIGNING_IN]);
