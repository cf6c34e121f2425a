import { act, fireEvent, render, screen } from '@testing-library/react-native';

import { type FamilyNote } from '@/store/family-notes';
import { strings } from '@/strings';

import { OnPhone } from '../../../tests/support/on-phone';
import { removeNote } from '../notes/note-actions';
import { type BookPage, BookPageContext } from '../page/book-page';
import { createSheets } from '../page/sheets';
import { BookSheets } from './book-sheets';

test('what a sheet asks for at its end happens once it is gone', async () => {
  jest.useFakeTimers();
  const sheets = createSheets();
  const run = jest.fn();
  const page = { sheets, run, book: { title: 'Owl' }, kids: [], access: {}, uiLang: 'en' };
  render(
    <BookPageContext value={page as unknown as BookPage}>
      <BookSheets />
    </BookPageContext>,
    { wrapper: OnPhone },
  );
  const note = { id: 'n', body: 'Read it in the bath' } as FamilyNote;
  act(() => void sheets.open('note', note));
  fireEvent.press(screen.getByText(strings('en').common.del));
  // The press alone only starts the closing. The fake timers hold its end back, so running the
  // action too early would show here.
  expect(run).not.toHaveBeenCalled();
  act(() => jest.runAllTimers());
  expect(run).toHaveBeenCalledWith(removeNote, note);
});
