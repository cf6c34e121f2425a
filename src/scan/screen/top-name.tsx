/*
 * Chooses what stands as the name at the top of the camera page. Any capture but 'barcode' gets
 * its own title; during 'barcode' the family's name is shown in a pill. Nothing is stored here, so
 * the name follows the visit and the capture at each render.
 */
import { View } from 'react-native';

import { IconShelf } from '@/ui/icons';
import { Text } from '@/ui/text';
import { blackA, Font, Radius, themedStyles, WHITE } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { TopTitle } from '../camera/top-bar';
import { type VisitState } from '../visit/state';
import { type Visit } from '../visit/visit';

interface TopNameProps {
  visit: Visit;
  state: Pick<VisitState, 'capture'>;
}

/** What is photographed, or, while barcodes are scanned, the family whose shelf the books go to. */
export function TopName({ visit, state: { capture } }: TopNameProps) {
  const { scan: t } = useStrings();
  // A new kind of capture needs a title here, since the lookup below covers whatever is not
  // 'barcode'.
  const titles = { cover: t.topCover, location: t.topLocation, volume: t.topVolume };
  // This return also narrows the type: after it, `capture` can only be 'barcode'.
  if (capture !== 'barcode') return <TopTitle>{titles[capture]}</TopTitle>;
  return visit.familyName && <FamilyPill name={visit.familyName} />;
}

/** Shows users with several families which one the scanned books go to. */
function FamilyPill({ name }: { name: string }) {
  const { scan: t } = useStrings();
  const s = useStyles();
  return (
    <View style={s.pill}>
      <IconShelf size={14} color={WHITE} />
      <Text numberOfLines={1} style={s.text}>
        {t.famPill(name)}
      </Text>
    </View>
  );
}

const useStyles = themedStyles(() => ({
  pill: {
    maxWidth: 210,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    paddingHorizontal: 14,
    paddingVertical: 7,
    borderRadius: Radius.pill,
    backgroundColor: blackA(0.36),
  },
  text: { flexShrink: 1, fontFamily: Font.medium, fontSize: 13, lineHeight: 18, color: WHITE },
}));
