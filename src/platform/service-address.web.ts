/** The service that has delivered the app to the browser. */
export const serviceAddress = `${window.location.origin}/api`;
