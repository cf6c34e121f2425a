import {
  ImpactFeedbackStyle,
  impactAsync,
  notificationAsync,
  NotificationFeedbackType,
  selectionAsync,
} from 'expo-haptics';

/** Some phones can't vibrate. The error is then ignored. */
const ignore = () => {};

/** For a choice among several. */
export const feelSelection = (): void => void selectionAsync().catch(ignore);

/** For something that lands in its place. */
export const feelLightImpact = (): void =>
  void impactAsync(ImpactFeedbackStyle.Light).catch(ignore);

/** For a long press, when it takes effect. */
export const feelMediumImpact = (): void =>
  void impactAsync(ImpactFeedbackStyle.Medium).catch(ignore);

/** For something that was found. */
export const feelSuccess = (): void =>
  void notificationAsync(NotificationFeedbackType.Success).catch(ignore);

/** For a problem, or a question to the user. */
export const feelWarning = (): void =>
  void notificationAsync(NotificationFeedbackType.Warning).catch(ignore);
