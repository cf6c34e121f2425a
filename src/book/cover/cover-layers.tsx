/*
 * Connects the page's two cover sheets with the views that draw them. The request stored with a
 * sheet supplies the view's props and goes back unchanged to the action that handles the user's
 * answer. Confirming does not close anything here; the actions do that.
 */
import { coverUri } from '@/api/covers';

import { useBookPage, useSheet } from '../page/book-page';
import { answerWhy, uploadCoverFrom, confirmCoverCrop } from './cover-actions';
import { CoverCropper } from './cover-cropper';
import { CoverWhySheet } from './cover-why-sheet';

export function CropLayer() {
  const { run } = useBookPage();
  const { visible, need, close } = useSheet('crop');
  // While the source is null, the cropper shows its loading state, and the sizes of 0 keep it from
  // framing anything.
  const { source, isReEdit } = need;
  return (
    <CoverCropper
      visible={visible}
      loading={!source}
      uri={source?.uri ?? null}
      width={source?.width ?? 0}
      height={source?.height ?? 0}
      initialQuad={source?.initialQuad}
      isReEdit={isReEdit}
      onCancel={() => close()}
      onConfirm={(crop) => run(confirmCoverCrop, need, crop)}
    />
  );
}

export function CoverWhy() {
  const { book, run, t } = useBookPage();
  const { visible, need, close } = useSheet('coverWhy');
  // Taking another photo uses the same origin as before, so the button's label depends on it.
  const { from, preview } = need;
  return (
    <CoverWhySheet
      visible={visible}
      currentUri={coverUri(book.cover_url, 'thumb')}
      newUri={preview}
      retakeLabel={from === 'library' ? t.coverWrong.repick : t.coverWrong.retake}
      onConfirm={(isWrong) => run(answerWhy, need, isWrong)}
      onRetake={() => run(uploadCoverFrom, from)}
      onCancel={() => close()}
    />
  );
}
