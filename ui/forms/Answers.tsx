import { StyleSheet } from 'react-native';

import { Card } from '../Card';
import { Icon, type IconName } from '../Icon';
import { Text } from '../Text';
import { Touchable } from '../Touchable';
import { spacing, useColors } from '../theme';

interface Answer<Value> {
  value: Value;
  label: string;
  /** For an answer that does something else, such as to open a field. */
  icon?: IconName;
}

interface AnswersProps<Value> {
  answers: readonly Answer<Value>[];
  onAnswer: (value: Value) => void;
}

/** The answers to a question that has a page of its own: one press answers, and leads on. */
export function Answers<Value extends string | number>({ answers, onAnswer }: AnswersProps<Value>) {
  const colors = useColors();
  return (
    <Card padded={false}>
      {answers.map(({ value, label, icon }, index) => (
        <Touchable
          key={value}
          onPress={() => onAnswer(value)}
          style={[styles.answer, index > 0 && { borderTopWidth: 1, borderColor: colors.border }]}
        >
          <Text style={styles.label}>{label}</Text>
          {icon && <Icon name={icon} size={20} color="mutedText" />}
        </Touchable>
      ))}
    </Card>
  );
}

const styles = StyleSheet.create({
  answer: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.snug,
    minHeight: 50,
    paddingHorizontal: spacing.medium,
    paddingVertical: spacing.small,
  },
  label: { flex: 1 },
});
