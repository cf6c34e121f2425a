import { GOAL_PRESETS } from '@/constants/goals';

import { focusChoice } from './focuses';

const [, words] = GOAL_PRESETS as [string, string];

test.each([
  ['that evaluates books', true, [...GOAL_PRESETS, 'dinosaurs']],
  ['that doesn’t', false, [words, 'dinosaurs']],
])('with a service %s, a plan offers only focuses that it can look for', (_, evaluates, offered) =>
  expect(focusChoice([words, 'dinosaurs'], false, evaluates).offered).toEqual(offered),
);
