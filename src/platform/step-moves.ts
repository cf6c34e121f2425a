import { type AccessibilityActionEvent } from 'react-native';

export type MoveBy = (steps: -1 | 1) => void;

/** For a handle that is dragged up and down: the same without a finger on it. */
export const stepMoves = (move: MoveBy) => ({
  accessibilityActions: [{ name: 'increment' }, { name: 'decrement' }],
  onAccessibilityAction: ({ nativeEvent }: AccessibilityActionEvent) =>
    move(nativeEvent.actionName === 'increment' ? 1 : -1),
});
