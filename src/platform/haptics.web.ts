/** In a browser, the app doesn't vibrate. */
const nothing = (): void => {};

export const feelSelection = nothing;
export const feelLightImpact = nothing;
export const feelMediumImpact = nothing;
export const feelSuccess = nothing;
export const feelWarning = nothing;
