import { useLocalSearchParams } from 'expo-router';
import { ActivityIndicator } from 'react-native';

import { SheetError } from '@/ui/sheet-error';
import { useColors } from '@/ui/theme';
import { usePageSheet } from '@/ui/use-page-sheet';
import { useStrings } from '@/ui/use-strings';

import { SheetPage } from '@/ui/rows/sheet-page';
import { ImportGuide } from './import-guide';
import { ImportPreview } from './import-preview';
import { hasSomething } from './table-checks';
import { useImport } from './use-import';

/** Brings the shelf over from another app's spreadsheet. */
export function ImportScreen() {
  const { file } = useLocalSearchParams<{ file?: string }>();
  const { importPage: t, common } = useStrings();
  const c = useColors();
  const { preview, busy, error, pick, commit, drop } = useImport(file);
  // Once the import has begun, the sheet can't be closed: the books come onto the shelf in any
  // case, and the next page shows what has become of them.
  const sheet = usePageSheet({ held: busy === 'committing' });

  const takeOver = async () => {
    const id = await commit();
    if (id) sheet.closeTo(`/import/${id}`);
  };
  const action =
    preview && hasSomething(preview)
      ? { label: t.commit, icon: 'inventory' as const, onPress: () => void takeOver() }
      : {
          label: busy ? t.reading : t.pick,
          icon: 'plus' as const,
          onPress: () => void pick(),
        };
  return (
    <SheetPage
      sheet={sheet}
      title={t.title}
      action={{ ...action, busy: !!busy }}
      dismiss={{ label: common.cancel, icon: 'close', onPress: sheet.frame.onClose }}
    >
      {preview ? <ImportPreview preview={preview} busy={!!busy} onDrop={drop} /> : <ImportGuide />}
      {busy === 'reading' && <ActivityIndicator color={c.accent} style={{ marginTop: 14 }} />}
      {!!error && <SheetError>{error}</SheetError>}
    </SheetPage>
  );
}
