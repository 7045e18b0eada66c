/*
 * Renders names as one group of radio rows in a card and hands the pressed entry back to the
 * caller, which keeps the choice.
 */
import { Card } from '@/ui/Card';
import { RadioGroup, RadioRow } from '@/ui/forms/Radio';

interface NameListProps {
  /**
   * The id is the key of its row, so it must be unique within the list.
   */
  names: readonly { id: string; name: string; note?: string }[];
  /**
   * Compared with the name, not the id; an empty string marks no row as long as every entry has a
   * name.
   */
  chosen: string;
  onChoose: (choice: { id: string; name: string }) => void;
}

/** What a search has found, to choose one. */
export const NameList = ({ names, chosen, onChoose }: NameListProps) => (
  <Card padded={false}>
    <RadioGroup>
      {names.map((each, index) => (
        <RadioRow
          key={each.id}
          inset
          separator={index > 0}
          title={each.name}
          note={each.note}
          isChosen={each.name === chosen}
          onPress={() => onChoose(each)}
        />
      ))}
    </RadioGroup>
  </Card>
);
