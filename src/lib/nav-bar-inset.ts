import { signal, useSignal } from './signal';

/** How far the tab bar stands from the window's sides. The home page places its decor by this. */
const inset = signal(20);

export const getNavBarSideInset = inset.get;
export const useNavBarSideInset = () => useSignal(inset);
export const subscribeNavBarSideInset = (listener: (inset: number) => void) =>
  inset.subscribe(() => listener(inset.get()));

/** Ignores changes of less than half a pixel, which aren't worth drawing the decor again. */
export function setNavBarSideInset(next: number): void {
  if (Number.isFinite(next) && next >= 0 && Math.abs(next - inset.get()) >= 0.5) inset.set(next);
}
