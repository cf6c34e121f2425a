import { type AccessibilityActionEvent } from 'react-native';

export type MoveBy = (steps: -1 | 1) => void;

/** For a handle that a finger drags up and down. Lets screen readers do the same step by step. */
export const stepMoves = (move: MoveBy) => ({
  accessibilityActions: [{ name: 'increment' }, { name: 'decrement' }],
  onAccessibilityAction: ({ nativeEvent }: AccessibilityActionEvent) =>
    move(nativeEvent.actionName === 'increment' ? 1 : -1),
});
