import { type Page } from 'playwright-core';

import { bars } from './barcode-video';

/** A camera whose picture the test holds up, book by book. */
interface SteeredCamera {
  /** Shows a barcode; null takes away what was shown. */
  show: (isbn: string | null) => Promise<void>;
  /** Shows a book's cover, given as a data address, inside the scanner's outline for covers. */
  showCover: (address: string) => Promise<void>;
  /** The phone is locked for a moment, and the browser doesn't give the camera back. */
  lose: () => Promise<void>;
}

declare global {
  interface Window {
    heldUp: { bars: string } | { cover: HTMLImageElement } | null;
  }
}

/** Call it before the page loads. */
export async function steerCamera(page: Page, size = { width: 720, height: 1280 }) {
  await page.addInitScript(({ width, height }) => {
    window.heldUp = null;
    const canvas = Object.assign(document.createElement('canvas'), { width, height });
    const paint = canvas.getContext('2d')!;
    let frame = 0;
    setInterval(() => {
      const shown = window.heldUp;
      // The ground changes a little each time, since browsers don't send the same picture twice.
      paint.fillStyle = (frame += 1) % 2 ? '#ebebeb' : '#eaeaea';
      paint.fillRect(0, 0, width, height);
      if (shown && 'cover' in shown) {
        const [x, y, w, h] = [0.18 * width, 0.245 * height, 0.64 * width, 0.5 * height];
        paint.drawImage(shown.cover, x, y, w, h);
      }
      if (!shown || !('bars' in shown)) return;
      const thick = Math.floor((width * 0.6) / shown.bars.length);
      const from = (width - thick * shown.bars.length) / 2;
      paint.fillStyle = '#101010';
      [...shown.bars].forEach((bar, at) => {
        if (bar === '1') paint.fillRect(from + at * thick, height * 0.53, thick, height * 0.11);
      });
    }, 60);
    const { mediaDevices } = navigator;
    mediaDevices.getUserMedia = async () => {
      const stream = canvas.captureStream(20);
      // A camera that looks away from the user isn't shown as a mirror.
      const [track] = stream.getVideoTracks();
      track!.getSettings = () => ({ width, height, facingMode: 'environment' });
      return stream;
    };
    const camera = { kind: 'videoinput', deviceId: 'steered', label: 'back', groupId: '' };
    mediaDevices.enumerateDevices = async () => [camera as MediaDeviceInfo];
    const query = navigator.permissions.query.bind(navigator.permissions);
    navigator.permissions.query = async (asked) =>
      (asked.name as string) === 'camera'
        ? ({ state: 'granted', addEventListener() {} } as unknown as PermissionStatus)
        : query(asked);
  }, size);
  return {
    show: (isbn) =>
      page.evaluate((shown) => void (window.heldUp = shown), isbn ? { bars: bars(isbn) } : null),
    showCover: (address) =>
      page.evaluate(async (src) => {
        const cover = Object.assign(new Image(), { src });
        await cover.decode();
        window.heldUp = { cover };
        // The page sees it a few pictures later.
        await new Promise((done) => setTimeout(done, 500));
      }, address),
    lose: () =>
      page.evaluate(() => {
        const { srcObject } = document.querySelector('video')!;
        for (const track of (srcObject as MediaStream).getTracks()) track.stop();
        for (const state of ['hidden', 'visible']) {
          Object.defineProperty(document, 'visibilityState', { value: state, configurable: true });
          document.dispatchEvent(new Event('visibilitychange'));
        }
      }),
  } satisfies SteeredCamera as SteeredCamera;
}
