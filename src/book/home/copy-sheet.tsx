/*
 * Lets the family state the form and language of the text in its own copy. Each fact has a row of
 * chips, whose marked chip comes from the book in the page's context and not from state kept here.
 * A tap stores the value locally and then starts a sync. The sheet stays open after a choice, so
 * both facts can be set in one visit.
 */
import { type ReactNode } from 'react';
import { View } from 'react-native';

import { TEXT_LANGUAGES } from '@/constants/text-languages';
import { TEXT_FORMS } from '@/lib/text-form';
import { type FactField, setFamilyFact } from '@/store/book-facts';
import { sync } from '@/sync';
import { BottomSheet } from '@/ui/bottom-sheet';
import { GoalChip } from '@/ui/goal-chip';
import { Text } from '@/ui/text';
import { Font, themedStyles } from '@/ui/theme';

import { type BookPage, useBookPage, useSheet } from '../page/book-page';
import { SheetHead } from '../page/sheet-head';

/**
 * A `null` value withdraws the family's statement. The sync starts once the value is stored but
 * isn't awaited, so the action ends without waiting for the network.
 */
async function stateFact({ id }: BookPage, field: FactField, value: string | null): Promise<void> {
  await setFamilyFact(id, field, value);
  void sync();
}

/** What is the family's own copy like? It may differ from what the catalogue knows. */
export function CopySheet() {
  const { book, run, t } = useBookPage();
  const { visible, close } = useSheet('copy');
  const s = useStyles();
  const { sheetTitle, sheetDesc, formTitle, langTitle, formsLong } = t.myCopy;
  const { langValues } = t.reportModal;
  // Tapping the marked chip sends `null`, the same as the last chip, which is itself marked while
  // nothing is chosen. The type parameter makes the compiler demand a label for each value.
  const chips = <V extends string>(
    field: FactField,
    values: readonly V[],
    labels: Record<V, string>,
    chosen: string | null,
  ) => (
    <Chips>
      {values.map((value) => (
        <GoalChip
          key={value}
          label={labels[value]}
          active={value === chosen}
          onPress={() => run(stateFact, field, value === chosen ? null : value)}
        />
      ))}
      <GoalChip
        label={t.myCopy.follow}
        active={!chosen}
        onPress={() => run(stateFact, field, null)}
      />
    </Chips>
  );
  // A picture book without words has no language to choose, so `wordless` is left out of the
  // language chips.
  return (
    <BottomSheet
      visible={visible}
      onClose={() => close()}
      scroll
      secondary={{ kind: 'dismiss', label: t.common.cancel, onPress: () => close() }}
    >
      <SheetHead title={sheetTitle} />
      <Text style={s.desc}>{sheetDesc}</Text>
      <Text style={s.label}>{formTitle}</Text>
      {chips('text_form', TEXT_FORMS, formsLong, book.family_text_form)}
      <Text style={s.label}>{langTitle}</Text>
      {chips(
        'language_of_text',
        TEXT_LANGUAGES.filter((language) => language !== 'wordless'),
        langValues,
        book.family_language,
      )}
    </BottomSheet>
  );
}

const Chips = ({ children }: { children: ReactNode }) => (
  <View style={{ flexDirection: 'row', flexWrap: 'wrap', gap: 8 }}>{children}</View>
);

const useStyles = themedStyles((c) => ({
  desc: { marginTop: 8, fontFamily: Font.regular, fontSize: 13, lineHeight: 20, color: c.ink3 },
  label: {
    marginTop: 20,
    marginBottom: 10,
    fontFamily: Font.semibold,
    fontSize: 14,
    lineHeight: 20,
    color: c.ink,
  },
}));
