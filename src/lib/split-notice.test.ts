/*
 * Checks where a notice splits into title and detail, and how text is measured and cut by shown
 * width.
 */
import { splitNotice } from './split-notice';
import { clampWidth, textWidth } from './text-width';

test.each([
  ['保存成功了， 已经通知家人', '保存成功了', '已经通知家人'],
  ['好的，已经通知家人', '好的，已经通知家人', null],
  ['You can import up to 10,000 books at a time.', null, null],
  ['Saved, 10,000 books are there', 'Saved', '10,000 books are there'],
  ['已把《你好，月亮》放进书单', null, null],
  ['已放进（绘本，英文）书单；明天再看', '已放进（绘本，英文）书单', '明天再看'],
  ['She said "wait, please" twice', null, null],
  ['Done now.', null, null],
  ['Good , bye', 'Good ', 'bye'],
  [undefined, '', null],
])('%s', (text, title, detail) => {
  // A null title in a row stands for the whole text. The undefined notice needs its '' spelled
  // out, as the result is never undefined.
  expect(splitNotice(text)).toEqual({ title: title ?? text, detail });
});

test('names are held to the width that they show', () => {
  expect(['ab书', '🐛', '\uff76', '，'].map(textWidth)).toEqual([4, 2, 1, 2]);
  expect([5, 3, 0, 7].map((max) => clampWidth('小熊abc', max))).toEqual([
    '小熊a',
    '小',
    '',
    '小熊abc',
  ]);
  // The emoji would bring the width to 3, so it is left out whole.
  expect(clampWidth('a🐛b', 2)).toBe('a');
});
