import { type Child } from '@/store/children';
import { ChipScroll } from '@/ui/chip-scroll';
import { FilterChip } from '@/ui/filter-chip';
import { useStrings } from '@/ui/use-strings';

/** A child's id, or the family itself. */
export type Person = string;
export const FAMILY: Person = 'me';

interface PersonStripProps {
  people: Person[];
  selected: Person | null;
  names: readonly Child[];
  /** How many badges each person has, as far as this is known. */
  counts: ReadonlyMap<Person, number>;
  onSelect: (person: Person) => void;
}

/** Chips to choose whose badges are shown. */
export function PersonStrip({ people, selected, names, counts, onSelect }: PersonStripProps) {
  const { milestones: t } = useStrings();
  return (
    <ChipScroll style={{ flexGrow: 0 }}>
      {people.map((person) => {
        const name = person === FAMILY ? t.me : names.find(({ id }) => id === person)?.name;
        const count = counts.get(person);
        return (
          <FilterChip
            key={person}
            label={count === undefined ? (name ?? '') : t.personTab(name ?? '', count)}
            active={person === selected}
            onPress={() => onSelect(person)}
          />
        );
      })}
    </ChipScroll>
  );
}
