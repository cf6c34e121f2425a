/*
 * Draws the bar over the camera from the visit and the capture that is under way. While something
 * is photographed, the bar names it; while barcodes are read, it shows the visit's family in a
 * pill, if there is a name. The light belongs to the caller: the bar hands a changed copy to
 * `onLight` and shows the new value when `light` comes back in.
 */
import { View } from 'react-native';

import { IconShelf } from '@/ui/icons';
import { Text } from '@/ui/text';
import { blackA, Font, Radius, themedStyles, WHITE } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { TopBar, TopTitle } from '../camera/top-bar';
import { type VisitState } from '../visit/state';
import { type Visit } from '../visit/visit';
import { exitCapture } from './go-back';

interface Light {
  /**
   * When false, the bar gets null for its torch, whatever `on` says.
   */
  there: boolean;
  on: boolean;
}

interface ScanTopBarProps {
  visit: Visit;
  state: Pick<VisitState, 'capture'>;
  light: Light;
  onLight: (light: Light) => void;
}

export function ScanTopBar({ visit, state: { capture }, light, onLight }: ScanTopBarProps) {
  const { scan: t } = useStrings();
  // There is no entry for 'barcode', so `titles[capture]` may be read only after that case is
  // ruled out.
  const titles = { cover: t.topCover, location: t.topLocation, volume: t.topVolume };
  // The copy keeps `there`: { there: true, on: false } becomes { there: true, on: true }.
  const toggle = () => onLight({ ...light, on: !light.on });
  return (
    <TopBar
      back={capture !== 'barcode' && !visit.identifies}
      onLeave={() => exitCapture(visit)}
      torch={light.there ? { on: light.on, toggle } : null}
    >
      {capture !== 'barcode' ? (
        <TopTitle>{titles[capture]}</TopTitle>
      ) : (
        visit.familyName && <FamilyPill name={visit.familyName} />
      )}
    </TopBar>
  );
}

/** Who has several families sees where the books go. */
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

/**
 * The pill grows to 210 at most; `flexShrink` then lets the name give way beside the icon.
 */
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
