/*
 * Checks that focuses needing evaluations are offered only with a service that gives them.
 */
import { GOAL_PRESETS, SCHOOL_GOAL_PRESETS } from '@/constants/goals';

import { focusChoice } from './focuses';

const [, words] = GOAL_PRESETS as [string, string];
const [series, , harder, daily] = SCHOOL_GOAL_PRESETS;

test.each([
  ['that evaluates books', true, GOAL_PRESETS, SCHOOL_GOAL_PRESETS],
  ['that doesn’t', false, [words], [series, harder, daily]],
])('with a service %s, a plan offers only focuses that it can look for', (_, can, read, alone) => {
  // Without evaluations, `words` is still offered, because it is already stored. The own word
  // follows the presets in both cases.
  expect(focusChoice([words, 'dinosaurs'], false, can).offered).toEqual([...read, 'dinosaurs']);
  expect(focusChoice(['dinosaurs'], true, can).offered).toEqual([...alone, 'dinosaurs']);
});
