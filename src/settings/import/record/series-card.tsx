/*
 * Asks about a row that stands for a series. With the reason `series_pick` the user first chooses
 * one of several series and then confirms it; otherwise the first series is shown with its covers,
 * its exceptions and a list of members that can be opened. Both forms end in a button pair that
 * calls `act`, and a decided row turns into the settled line. The choice is kept in the outer
 * card, so that line can still name the chosen series.
 */
import { useState } from 'react';
import { Pressable, View } from 'react-native';

import { type ImportRow } from '@/api/imports';
import { CoverThumb } from '@/ui/cover-thumb';
import { Text } from '@/ui/text';
import { COVER_ASPECT, Font, Radius, themedStyles, wash } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { GroupCard } from '@/ui/rows/group-card';
import { ButtonPair, DoneRow, type RowCardProps } from './card-parts';
import { seriesAtHome } from './rows';

/**
 * The type of one entry in the row's list of series, which itself may be null.
 */
type Series = NonNullable<ImportRow['series']>[number];

interface SeriesCardProps extends RowCardProps {
  source: string;
}

/** A row that names a whole series. */
export function SeriesCard(props: SeriesCardProps) {
  const { row, decided } = props;
  // Kept here and not in `SeriesPick`, which is unmounted once the row is decided. As a hook, it
  // must also stay above the early returns.
  const [chosen, setChosen] = useState<string | null>(null);
  // Undefined if the list is null or empty.
  const [first] = row.series ?? [];
  if (decided) {
    // Without a choice, as for a row that named a single series, no id matches and the first
    // series gives the title.
    const picked = row.series?.find(({ series_id }) => series_id === chosen) ?? first;
    return (
      <GroupCard>
        <DoneRow title={picked?.title || row.title || '—'} decided={decided} />
      </GroupCard>
    );
  }
  if (row.reason === 'series_pick') {
    return <SeriesPick {...props} chosen={chosen} onChoose={setChosen} />;
  }
  // A row without any series has nothing to show, so the card stays empty.
  return first ? <WholeSeries {...props} series={first} /> : null;
}

interface SeriesPickProps extends SeriesCardProps {
  /**
   * The `series_id` of the marked option, or null before the first tap.
   */
  chosen: string | null;
  onChoose: (seriesId: string) => void;
}

function SeriesPick({ row, source, running, act, chosen, onChoose }: SeriesPickProps) {
  const { importPage: t } = useStrings();
  const s = useStyles();
  const series = row.series ?? [];
  // A tap on an option only marks it; nothing is sent before the primary button is pressed. Each
  // option shows at most three covers and is named after its first member, or after the series if
  // that member has no title.
  return (
    <GroupCard>
      <View style={s.body}>
        <Text style={s.title}>{row.title || series[0]?.title}</Text>
        <Text style={s.hint}>{t.checkSeriesPick(source, series.length)}</Text>
        <View accessibilityRole="radiogroup" style={s.options}>
          {series.map(({ series_id, title, members }) => (
            <Pressable
              key={series_id}
              accessibilityRole="radio"
              aria-checked={series_id === chosen}
              onPress={() => onChoose(series_id)}
              style={[s.option, series_id === chosen && s.optionChosen]}
            >
              {members.slice(0, 3).map((member, at) => (
                <CoverThumb
                  key={at}
                  uri={member.cover_url}
                  title={member.title}
                  width={30}
                  radius={5}
                />
              ))}
              <View style={s.optionTexts}>
                <Text numberOfLines={2} style={s.optionTitle}>
                  {t.seriesPickItem(members[0]?.title || title, members.length)}
                </Text>
                <Text style={s.small}>{t.seriesPickCount(members.length)}</Text>
              </View>
            </Pressable>
          ))}
        </View>
        <ButtonPair
          running={running}
          primary={{
            label: t.seriesPickConfirm,
            of: row.id + chosen,
            disabled: !chosen,
            // The button is disabled without a choice. The check is repeated here because the type
            // of `chosen` still allows null, and `act` must not get that as an id.
            onPress: () => void (chosen && act(row, 'confirm', chosen)),
          }}
          secondary={{
            label: t.noneOfThem,
            of: `${row.id}reject`,
            // Turns down all the series at once, whether or not one is marked.
            onPress: () => void act(row, 'reject'),
          }}
        />
      </View>
    </GroupCard>
  );
}

/**
 * The number of covers shown before the rest is summed up in a tile: nine members give six covers
 * and `+3`, six members give six covers and no tile.
 */
const COVERS = 6;
/**
 * Shared with the `more` style, so the tile is as wide as the covers beside it.
 */
const COVER_W = 42;

function WholeSeries({
  row,
  source,
  running,
  act,
  series: { title, members },
}: SeriesCardProps & { series: Series }) {
  const { importPage: t } = useStrings();
  const s = useStyles();
  const [open, setOpen] = useState(false);
  // `toShelve` is what remains after the books on the shelf and those taken off it: of ten members
  // with three on the shelf and one away, it is six. `toLookUp` is counted separately and may
  // overlap with any of these, so the four numbers don't add up to the total.
  const { onShelf, takenOff, toLookUp, toShelve } = seriesAtHome(members);
  // When this text is empty, its line is left out.
  const exceptions = t.seriesExceptions(onShelf, takenOff, toLookUp);
  // The label tells how much a confirmation will add. With ten members, ten to shelve gives the
  // plain label, six the one with the number, and zero the one for none.
  const confirm =
    toShelve === members.length
      ? t.seriesConfirm
      : toShelve > 0
        ? t.seriesConfirmN(toShelve)
        : t.seriesConfirmNone;
  return (
    <GroupCard>
      <View style={s.body}>
        <View style={s.badges}>
          <Text style={s.badge}>{t.seriesBadge(members.length)}</Text>
          <Text style={s.small}>{t.seriesNoIsbn(source)}</Text>
        </View>
        <Text style={s.title}>{title}</Text>
        <View style={s.covers}>
          {members.slice(0, COVERS).map((member, at) => (
            <CoverThumb
              key={at}
              uri={member.cover_url}
              title={member.title}
              width={COVER_W}
              radius={6}
            />
          ))}
          {members.length > COVERS && (
            <View style={s.more}>
              <Text style={s.moreLabel}>+{members.length - COVERS}</Text>
            </View>
          )}
        </View>
        {!!exceptions && <Text style={s.hint}>{exceptions}</Text>}
        <Pressable
          accessibilityRole="button"
          aria-expanded={open}
          hitSlop={10}
          onPress={() => setOpen(!open)}
          style={s.toggle}
        >
          <Text style={s.toggleLabel}>{open ? t.seriesLess : t.seriesShow(members.length)}</Text>
        </Pressable>
        {open && members.map((member, at) => <MemberLine key={at} member={member} />)}
        <ButtonPair
          running={running}
          primary={{
            label: confirm,
            of: `${row.id}confirm`,
            // Sends no series id, unlike the choice among several, so the key above ends in
            // `confirm`.
            onPress: () => void act(row, 'confirm'),
          }}
          secondary={{
            label: t.skip,
            of: `${row.id}reject`,
            onPress: () => void act(row, 'reject'),
          }}
        />
      </View>
    </GroupCard>
  );
}

function MemberLine({ member }: { member: Series['members'][number] }) {
  const { importPage: t } = useStrings();
  const s = useStyles();
  const { pos, title, isbn, home, in_library } = member;
  // The order of the checks matters: `shelf` comes first, then any other value of `home` counts as
  // away, and only books without one are tested for `in_library`. A book that is in the library
  // but has no `home` gets no tag.
  const tag =
    home === 'shelf'
      ? t.seriesTagHave
      : home
        ? t.seriesTagAway
        : in_library
          ? null
          : t.seriesToLookup;
  // The colour of the tag follows `in_library` alone, so a tag for a book on the shelf is
  // highlighted too if the book isn't in the library. A member without a title shows its ISBN.
  return (
    <View style={s.member}>
      <Text style={s.pos}>{pos}</Text>
      <Text numberOfLines={1} style={s.memberTitle}>
        {title || isbn}
      </Text>
      {tag && <Text style={[s.small, !in_library && s.warm]}>{tag}</Text>}
    </View>
  );
}

/**
 * The height of `more` comes from the cover width and the shared aspect ratio, which gives the
 * tile the shape of a cover; a change to `COVER_W` resizes both.
 */
const useStyles = themedStyles((c) => ({
  body: { gap: 11, padding: 15 },
  title: { fontFamily: Font.semibold, fontSize: 16, lineHeight: 22, color: c.ink },
  hint: { fontFamily: Font.regular, fontSize: 13, lineHeight: 19, color: c.ink3 },
  small: { fontFamily: Font.regular, fontSize: 12, lineHeight: 17, color: c.ink3 },
  warm: { color: c.tintInk },
  badges: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  badge: {
    paddingHorizontal: 8,
    paddingVertical: 2,
    borderRadius: Radius.pill,
    overflow: 'hidden',
    backgroundColor: c.tint,
    fontFamily: Font.semibold,
    fontSize: 12,
    lineHeight: 17,
    color: c.tintInk,
  },
  options: { gap: 8 },
  option: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 5,
    padding: 9,
    borderRadius: 13,
    borderWidth: 1.5,
    borderColor: wash(c, 0.1),
  },
  optionChosen: { borderColor: c.accent, backgroundColor: c.tintSoft },
  optionTexts: { flex: 1, marginLeft: 6, gap: 1 },
  optionTitle: { fontFamily: Font.medium, fontSize: 14, lineHeight: 20, color: c.ink },
  covers: { flexDirection: 'row', flexWrap: 'wrap', gap: 6 },
  more: {
    width: COVER_W,
    height: COVER_W / COVER_ASPECT,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 6,
    backgroundColor: wash(c, 0.06),
  },
  moreLabel: { fontFamily: Font.semibold, fontSize: 13, lineHeight: 18, color: c.ink2 },
  toggle: { alignSelf: 'flex-start' },
  toggleLabel: { fontFamily: Font.semibold, fontSize: 13, lineHeight: 19, color: c.tintInk },
  member: { flexDirection: 'row', alignItems: 'center', gap: 9 },
  pos: {
    minWidth: 20,
    textAlign: 'right',
    fontFamily: Font.regular,
    fontSize: 12.5,
    lineHeight: 18,
    color: c.ink3,
  },
  memberTitle: { flex: 1, fontFamily: Font.regular, fontSize: 14, lineHeight: 20, color: c.ink },
}));
