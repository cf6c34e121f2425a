/*
 * Asks the user about a single row and sends the answer through `act`. A decided row shows the
 * settled line; an open one becomes either a list of candidates to pick from or a comparison of
 * one book with the title in the file. Confirming a candidate sends its id along, while the
 * comparison needs none because just one book is in question. All buttons are locked as long as
 * `running` is set.
 */
import { ActivityIndicator, Pressable, View } from 'react-native';

import { CoverThumb } from '@/ui/cover-thumb';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors, wash } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { GroupCard } from '@/ui/rows/group-card';
import { ButtonPair, DoneRow, type RowCardProps } from './card-parts';

interface OtherCardProps extends RowCardProps {
  /**
   * A name ready for display, not the key that the record holds.
   */
  source: string;
}

/** Asks about a row whose ISBN belongs to several books, or to a book with another title. */
export function OtherCard(props: OtherCardProps) {
  const { row, decided } = props;
  // This has to come before the look at `reason`: the row is kept as it was before the decision,
  // so it would ask the same question again.
  if (decided) {
    // The matched book's title comes first, then the found one's, then the one from the file. An
    // empty title is skipped like a missing one.
    const title = row.book?.title || row.found?.title || row.title || '—';
    return (
      <GroupCard>
        <DoneRow title={title} decided={decided} />
      </GroupCard>
    );
  }
  // Any reason but `ambiguous` ends up in the comparison, including none at all, since `groupOf`
  // puts all reasons it doesn't list into this group.
  return row.reason === 'ambiguous' ? <Ambiguous {...props} /> : <OtherTitle {...props} />;
}

function Ambiguous({ row, source, running, act }: OtherCardProps) {
  const { importPage: t, common } = useStrings();
  const s = useStyles();
  const { ink } = useColors();
  // Without candidates the list is empty, and the button to reject them all is the only one left.
  const candidates = row.candidates ?? [];
  const inFile = `${t.inFile(source)}${common.colon}${row.title || '—'}`;
  // A candidate's key is the row's id followed by its own, so only the one that was tapped shows a
  // spinner: row `7` and candidate `42` give `742`. The key must be built just as `running` is.
  // The ISBN joins the line from the file only if the row has one.
  return (
    <GroupCard>
      <View style={s.body}>
        <Text style={s.title}>{t.checkAmbiguous(candidates.length)}</Text>
        <Text numberOfLines={2} style={s.hint}>
          {row.isbn ? `${inFile} · ${row.isbn}` : inFile}
        </Text>
        {candidates.map(({ id, title, cover_url }) => (
          <View key={id} style={s.candidate}>
            <CoverThumb uri={cover_url} title={title} width={40} radius={6} />
            <Text numberOfLines={2} style={s.name}>
              {title}
            </Text>
            <Pressable
              accessibilityRole="button"
              accessibilityLabel={`${t.pickThis} ${title}`}
              disabled={running !== null}
              hitSlop={6}
              onPress={() => void act(row, 'confirm', id)}
              style={s.pick}
            >
              {running === row.id + id ? (
                <ActivityIndicator size="small" color={ink} />
              ) : (
                <Text style={s.pickLabel}>{t.pickThis}</Text>
              )}
            </Pressable>
          </View>
        ))}
        <Pressable
          accessibilityRole="button"
          disabled={running !== null}
          hitSlop={8}
          onPress={() => void act(row, 'reject')}
          style={s.none}
        >
          {running === `${row.id}reject` ? (
            <ActivityIndicator size="small" color={ink} />
          ) : (
            <Text style={s.noneLabel}>{t.noneOfThem}</Text>
          )}
        </Pressable>
      </View>
    </GroupCard>
  );
}

function OtherTitle({ row, source, running, act }: OtherCardProps) {
  const { importPage: t } = useStrings();
  const s = useStyles();
  // `book` wins over `found`, and which of the two is there also decides the wording: the heading
  // and the label above the title both depend on `row.book`.
  const book = row.book ?? row.found;
  // With neither book there is nothing to compare with the file, so no card is drawn.
  if (!book) return null;
  return (
    <GroupCard>
      <View style={s.body}>
        <Text style={s.title}>{row.book ? t.checkMismatch : t.checkFound}</Text>
        <View style={s.candidate}>
          <CoverThumb uri={book.cover_url} title={book.title} width={52} radius={7} />
          <View style={s.texts}>
            <Text style={s.label}>{row.book ? t.matchedLabel : t.foundLabel}</Text>
            <Text style={s.name}>{book.title}</Text>
            <Text style={[s.label, s.second]}>{t.inFile(source)}</Text>
            <Text style={s.name}>{row.title || '—'}</Text>
          </View>
        </View>
        <ButtonPair
          equal
          running={running}
          primary={{
            label: t.confirm,
            of: `${row.id}confirm`,
            // No id goes along here, so the button's key ends in `confirm` and not in the id of a
            // book.
            onPress: () => void act(row, 'confirm'),
          }}
          secondary={{
            label: t.reject,
            of: `${row.id}reject`,
            onPress: () => void act(row, 'reject'),
          }}
        />
      </View>
    </GroupCard>
  );
}

/**
 * `marginLeft: 'auto'` in `pick` pushes the buttons to the right edge, so they line up however
 * long the titles are.
 */
const useStyles = themedStyles((c) => ({
  body: { gap: 11, padding: 15 },
  title: { fontFamily: Font.semibold, fontSize: 15, lineHeight: 21, color: c.ink },
  hint: { fontFamily: Font.regular, fontSize: 13, lineHeight: 19, color: c.ink3 },
  candidate: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  texts: { flex: 1 },
  label: { fontFamily: Font.regular, fontSize: 12, lineHeight: 17, color: c.ink3 },
  second: { marginTop: 7 },
  name: { flexShrink: 1, fontFamily: Font.medium, fontSize: 14.5, lineHeight: 20, color: c.ink },
  pick: {
    minWidth: 82,
    minHeight: 36,
    alignItems: 'center',
    justifyContent: 'center',
    marginLeft: 'auto',
    paddingHorizontal: 12,
    borderRadius: Radius.pill,
    borderWidth: 1,
    borderColor: wash(c, 0.16),
  },
  pickLabel: { fontFamily: Font.semibold, fontSize: 13, lineHeight: 18, color: c.ink },
  none: { alignSelf: 'center', paddingVertical: 4 },
  noneLabel: { fontFamily: Font.medium, fontSize: 13.5, lineHeight: 20, color: c.ink3 },
}));
