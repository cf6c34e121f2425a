import { IconChevronLeft } from './icons';
import { RoundButton } from './round-button';
import { useColors } from './theme';
import { useStrings } from './use-strings';

/** The round "Back" button at the head of a page. */
export function BackButton({ onPress }: { onPress: () => void }) {
  const { ink } = useColors();
  const { common } = useStrings();
  return (
    <RoundButton label={common.back} onPress={onPress}>
      <IconChevronLeft size={20} color={ink} />
    </RoundButton>
  );
}
