import { openBrowserAsync, WebBrowserPresentationStyle } from 'expo-web-browser';

/** Shows a web page above the app, or in a new tab of the browser. */
export async function openInAppBrowser(url: string, controlsColor: string): Promise<void> {
  await openBrowserAsync(url, {
    presentationStyle: WebBrowserPresentationStyle.PAGE_SHEET,
    dismissButtonStyle: 'close',
    controlsColor,
  });
}
