/** For bars that float over what scrolls. Only browsers need it, since phones have no wheel. */
export const passesWheel = {};
