/*
 * Builds one live page object from the stored book and draws only its sheets around it. Actions
 * started through `page.run` change that object's sheets, and drawing the component fills in
 * `page.ask`.
 */
import { render } from '@testing-library/react-native';

import { getMyAccess } from '@/api/access';
import { type BookPage, BookPageContext, type LivePage } from '@/book/page/book-page';
import { BookSheets } from '@/book/screen/book-sheets';
import { loadBook } from '@/book/page/load-book';
import { createSheets } from '@/book/page/sheets';
import { currentStrings, currentUiLang } from '@/strings';
import { useOptionSheet } from '@/ui/option-sheet';

import { OnPhone } from './on-phone';

/** Opens a book's page with its sheets, so that a test can tap on them as a family would. */
export async function openBook(id: string): Promise<BookPage> {
  const page = {
    ...(await loadBook(id))!,
    id,
    access: await getMyAccess(),
    t: currentStrings(),
    uiLang: currentUiLang(),
    evaluates: true,
    readsPhotos: true,
    sheets: createSheets(),
    isOpen: () => true,
    // Each action gets this same object, so it also finds the `ask` that drawing adds later. Its
    // promise is dropped, so a test has to wait for the effects itself.
    run: (action, ...args) => void action(page, ...args),
  } as LivePage;
  function Page() {
    const options = useOptionSheet();
    // A hook works only inside a component, so its `show` is handed to the page from here.
    page.ask = options.show;
    return (
      <BookPageContext value={page}>
        <BookSheets />
        {options.element}
      </BookPageContext>
    );
  }
  render(<Page />, { wrapper: OnPhone });
  return page;
}
