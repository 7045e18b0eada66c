/*
 * Offers options as rows in a card and marks the one whose id the caller passes as chosen. The
 * rows are general list rows, so each is given the radio role and its checked state here, to go
 * with the radiogroup role of the card. A press only calls onChoose; the caller has to store the
 * id and pass it back.
 */
import { Badge } from '@/ui/Badge';
import { Card } from '@/ui/Card';
import { Icon, type IconName } from '@/ui/Icon';
import { ListRow } from '@/ui/ListRow';
import { Text } from '@/ui/Text';

interface Choice<Id extends string> {
  /**
   * Doubles as the React key, so it must be unique within one list.
   */
  id: Id;
  label: string;
  note?: string;
  icon: IconName;
}

interface ChoicesProps<Id extends string> {
  choices: readonly Choice<Id>[];
  chosen: string;
  /** At the end of the other rows. */
  hint?: string;
  onChoose: (id: Id) => void;
}

/** One of several, with what each of them means. */
export const Choices = <Id extends string>({
  choices,
  chosen,
  hint,
  onChoose,
}: ChoicesProps<Id>) => (
  <Card padded={false} accessibilityRole="radiogroup">
    {choices.map(({ id, label, note, icon }, index) => {
      // Drives icon, colour, badge and aria-checked together, so what is seen and what a screen
      // reader says stay the same.
      const isChosen = id === chosen;
      return (
        <ListRow
          key={id}
          inset
          separator={index > 0}
          accessibilityRole="radio"
          aria-checked={isChosen}
          title={label}
          note={note}
          color={isChosen ? 'accent' : 'text'}
          leading={
            <Icon
              name={isChosen ? 'checkmark-circle' : icon}
              color={isChosen ? 'accent' : 'mutedText'}
            />
          }
          trailing={
            isChosen ? (
              <Badge tone="accent" label="ACTIVE" />
            ) : (
              hint && (
                <Text variant="caption" color="mutedText">
                  {hint}
                </Text>
              )
            )
          }
          onPress={() => onChoose(id)}
        />
      );
    })}
  </Card>
);
