/** A new account that has not seen the welcome page yet. */
export interface OnboardingMark {
  /** It joined an existing family when it was made. */
  joined: boolean;
}

/*
 * Where a fresh sign-in goes. Kept in memory only: after a restart the app opens as usual. The
 * marks are set before the token is stored, because that is what moves the app on.
 */
let onboarding: OnboardingMark | null = null;
let childReady = false;
let childName: string | null = null;

export const markOnboarding = (mark: OnboardingMark): void => void (onboarding = mark);
export const onboardingPending = (): OnboardingMark | null => onboarding;
export const finishOnboarding = (): void => void (onboarding = null);

/** This phone is about to become a child's own device. */
export const markChildReady = (): void => void (childReady = true);
export const childReadyPending = (): boolean => childReady;
export const setChildReadyName = (name: string | null): void => void (childName = name);
export const childReadyName = (): string | null => childName;

export function finishChildReady(): void {
  childReady = false;
  childName = null;
}
