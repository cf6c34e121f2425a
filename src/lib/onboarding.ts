/** A new account that has not seen the welcome page yet. */
interface OnboardingMark {
  /** It joined an existing family when it was made. */
  joined: boolean;
}

/*
 * These marks decide which page follows a new sign-in. They are kept in memory only, so after a
 * restart the app opens as usual. Set them before the token is stored: as soon as there is a token,
 * the app opens that page.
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
