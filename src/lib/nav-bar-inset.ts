import { signal, useSignal } from './signal';

/** How far the tab bar stands from the window's sides; what lies around it keeps the same line. */
const inset = signal(20);

export const getNavBarSideInset = inset.get;
export const useNavBarSideInset = () => useSignal(inset);
export const subscribeNavBarSideInset = (listener: (inset: number) => void) =>
  inset.subscribe(() => listener(inset.get()));

/** Less than half a pixel is nothing to redraw for. */
export function setNavBarSideInset(next: number): void {
  if (Number.isFinite(next) && next >= 0 && Math.abs(next - inset.get()) >= 0.5) inset.set(next);
}
