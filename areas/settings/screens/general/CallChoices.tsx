/*
 * Draws options as one radio group in a card, with a badge on the chosen row and an optional hint
 * on the others. It remembers no selection: a press reports the id through onChoose, and the mark
 * moves once the caller passes a new chosen.
 */
import { Badge } from '@/ui/Badge';
import { Card } from '@/ui/Card';
import { RadioRow } from '@/ui/forms/Radio';
import { Icon, type IconName } from '@/ui/Icon';
import { Text } from '@/ui/Text';

interface Choice<Id extends string> {
  id: Id;
  label: string;
  note?: string;
  icon: IconName;
}

interface CallChoicesProps<Id extends string> {
  choices: readonly Choice<Id>[];
  /**
   * A plain string and not an Id, so a stored value that matches no option is accepted; no row is
   * then active and each shows the hint.
   */
  chosen: string;
  /** At the end of the other rows. */
  hint?: string;
  /**
   * The active row is wired to this as well, so the id may be the one already chosen.
   */
  onChoose: (id: Id) => void;
}

/** What happens with calls: one of several, with what each of them means. */
export const CallChoices = <Id extends string>({
  choices,
  chosen,
  hint,
  onChoose,
}: CallChoicesProps<Id>) => (
  <Card padded={false} accessibilityRole="radiogroup">
    {choices.map(({ id, label, note, icon }, index) => {
      const isChosen = id === chosen;
      return (
        <RadioRow
          key={id}
          inset
          separator={index > 0}
          isChosen={isChosen}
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
