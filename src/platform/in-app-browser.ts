import { openBrowserAsync, WebBrowserPresentationStyle } from 'expo-web-browser';

/** Shows a page above the app; in the browser it is a new tab. */
export async function openInAppBrowser(url: string, controlsColor: string): Promise<void> {
  await openBrowserAsync(url, {
    presentationStyle: WebBrowserPresentationStyle.PAGE_SHEET,
    dismissButtonStyle: 'close',
    controlsColor,
  });
}
