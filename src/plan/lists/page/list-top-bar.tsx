/*
 * Draws the bar above a list page: the way back, the star and the menu, as far as the page and the
 * user's access allow. useMenuGroups turns both into groups of options, and the bar shows the menu
 * button only when a group is left. Nothing is carried out here, as each tap goes to a callback of
 * the caller. While the page is missing, just the way back remains.
 */
import { View } from 'react-native';

import { type AccessRecord, isGrownUp } from '@/api/access';
import { BackButton } from '@/ui/back-button';
import { leavePage } from '@/ui/leave-page';
import { type OptionGroup, type OptionSheetSpec } from '@/ui/option-sheet';
import { RoundButton } from '@/ui/round-button';
import { MIcon } from '@/ui/symbols';
import { Text } from '@/ui/text';
import { Column, Font, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { isOfficial } from '../list-facts';
import { type ListPage, mayFollow } from './list-page';

/**
 * Each callback becomes the onPress of its option as it is, with no question asked in between.
 */
interface ListMenu {
  tidy: () => void;
  chooseFollowers: () => void;
  rename: () => void;
  describe: () => void;
  remove: () => void;
  report: () => void;
}

interface ListTopBarProps {
  page: ListPage | null | undefined;
  access: AccessRecord;
  menu: ListMenu;
  onStar: () => void;
  /**
   * Receives the title and groups of the menu; the bar itself doesn't render the sheet.
   */
  ask: (question: OptionSheetSpec) => void;
}

export function ListTopBar({ page, access, menu, onStar, ask }: ListTopBarProps) {
  const s = useStyles();
  const { ink, accentText } = useColors();
  const t = useStrings();
  // Called before any check of the page, because hooks must run in the same order on every render.
  const groups = useMenuGroups(page, access, menu);
  // Also narrows `page` where it is tested below, so page.list can be read there without another
  // check.
  const changes = page && isGrownUp(access);
  const starred = page?.list.starred;
  // Grown-ups get an empty title, which still takes up the free width and so keeps the buttons at
  // the right edge.
  return (
    <View style={s.bar}>
      <BackButton onPress={leavePage} />
      <Text
        accessibilityRole={access.isChild ? 'header' : undefined}
        numberOfLines={1}
        style={s.title}
      >
        {access.isChild ? page?.list.title : ''}
      </Text>
      {changes && isOfficial(page.list) && (
        <RoundButton label={starred ? t.bookLists.unstar : t.bookLists.star} onPress={onStar}>
          <MIcon name="star" size={21} color={starred ? accentText : ink} filled={starred} />
        </RoundButton>
      )}
      {changes && groups.length > 0 && (
        <RoundButton label={t.menuMore} onPress={() => ask({ title: page.list.title, groups })}>
          <MIcon name="moreHoriz" size={21} color={ink} />
        </RoundButton>
      )}
    </View>
  );
}

function useMenuGroups(
  page: ListPage | null | undefined,
  access: AccessRecord,
  menu: ListMenu,
): OptionGroup[] {
  const { bookLists: t, listReport } = useStrings();
  // Has to stay below useStrings, or the number of hooks would change once the page has loaded.
  if (!page) return [];
  const official = isOfficial(page.list);
  const hasBooks = page.items.length > 0;
  // A family list needs a book before followers can be chosen for it; an official list doesn't.
  const follow =
    mayFollow(access) && page.kids.length > 0 && (official || hasBooks)
      ? [
          {
            label: t.followWho,
            icon: <MIcon name="personAdd" />,
            onPress: menu.chooseFollowers,
          },
        ]
      : [];
  // Guests can't report an official list. The options to rename, describe and delete are for
  // family lists alone.
  const groups: OptionGroup[] = official
    ? [
        { options: follow },
        {
          options: access.isGuest
            ? []
            : [{ label: listReport.menu, icon: <MIcon name="flag" />, onPress: menu.report }],
        },
      ]
    : [
        {
          options: [
            ...(hasBooks
              ? [
                  {
                    label: t.tidy,
                    sub: t.tidySub,
                    icon: <MIcon name="swapVert" />,
                    chevron: false,
                    onPress: menu.tidy,
                  },
                ]
              : []),
            ...follow,
          ],
        },
        {
          options: [
            { label: t.rename, icon: <MIcon name="edit" />, onPress: menu.rename },
            { label: t.editDesc, icon: <MIcon name="notes" />, onPress: menu.describe },
          ],
        },
        {
          options: [
            {
              label: t.deleteList,
              tone: 'danger',
              icon: <MIcon name="delete" />,
              chevron: false,
              onPress: menu.remove,
            },
          ],
        },
      ];
  // Drops empty groups. A guest who may not plan gets none at all for an official list, and the
  // menu button goes too.
  return groups.filter(({ options }) => options.length > 0);
}

const useStyles = themedStyles((c) => ({
  bar: {
    ...Column,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    paddingBottom: 10,
  },
  title: { flex: 1, fontFamily: Font.bold, fontSize: 20, lineHeight: 28, color: c.ink },
}));
