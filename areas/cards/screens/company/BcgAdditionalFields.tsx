import { StyleSheet, View } from 'react-native';

import { inSentence } from '@/base/inWords';
import { Card } from '@/ui/Card';
import { Chip } from '@/ui/Chip';
import type { IconName } from '@/ui/Icon';
import { IconButton } from '@/ui/IconButton';
import { SectionLabel } from '@/ui/SectionLabel';
import { Text } from '@/ui/Text';
import { TextField } from '@/ui/TextField';
import { spacing } from '@/ui/theme';
import type { BcgAdditionalField } from '../../company/details';
import { addField, type CardFaceMode, kindsOf, moveField } from '../../company/extraFields';
import { Hint } from './parts';

interface AdditionalFieldsProps {
  /** Those of both sides. */
  items: BcgAdditionalField[];
  onChange: (items: BcgAdditionalField[]) => void;
  mode: CardFaceMode;
}

const words = {
  front: {
    heading: 'Additional contact methods',
    help: 'Show up to three extra contact fields on the front. Hidden fields are not printed.',
  },
  back: {
    heading: 'Additional professional information',
    help: 'Services and other visible back fields share six available lines. Hidden fields are not printed.',
  },
};

export function BcgAdditionalFields({ items, onChange, mode }: AdditionalFieldsProps) {
  const kinds = kindsOf[mode];
  return (
    <View style={styles.group}>
      <Text variant="strong">{words[mode].heading}</Text>
      <Hint>{words[mode].help}</Hint>
      {items
        .filter(({ kind }) => kinds.includes(kind))
        .map((item) => (
          <FieldCard
            key={item.id}
            item={item}
            hasIcon={mode === 'front'}
            onChange={(part) =>
              onChange(items.map((other) => (other === item ? { ...item, ...part } : other)))
            }
            onMove={(step) => onChange(moveField(items, item.id, step))}
            onRemove={() => onChange(items.filter((other) => other !== item))}
          />
        ))}
      <SectionLabel>Add a field</SectionLabel>
      <View style={styles.chips}>
        {kinds.map((kind) => (
          <Chip key={kind} label={`Add ${kind}`} onPress={() => onChange(addField(items, kind))} />
        ))}
      </View>
    </View>
  );
}

interface FieldCardProps {
  item: BcgAdditionalField;
  hasIcon: boolean;
  onChange: (part: Partial<BcgAdditionalField>) => void;
  onMove: (step: -1 | 1) => void;
  onRemove: () => void;
}

const icons: Record<BcgAdditionalField['icon'], IconName> = {
  none: 'remove-outline',
  phone: 'call-outline',
  mail: 'mail-outline',
  globe: 'globe-outline',
  pin: 'location-outline',
  star: 'star-outline',
};

function FieldCard({ item, hasIcon, onChange, onMove, onRemove }: FieldCardProps) {
  const { kind, label, value, visible, icon } = item;
  return (
    <Card style={styles.card}>
      <View style={styles.line}>
        <Text variant="strong" style={styles.fill}>
          {inSentence(kind)}
        </Text>
        <IconButton
          icon={visible ? 'eye-outline' : 'eye-off-outline'}
          label={visible ? 'Visible — tap to hide' : 'Hidden — tap to show'}
          size={20}
          onPress={() => onChange({ visible: !visible })}
        />
        <IconButton icon="arrow-up" label="Move up" size={20} onPress={() => onMove(-1)} />
        <IconButton icon="arrow-down" label="Move down" size={20} onPress={() => onMove(1)} />
        <IconButton icon="trash-outline" label="Remove field" size={20} onPress={onRemove} />
      </View>
      {kind === 'custom' && (
        <TextField
          label="Field label"
          accessibilityLabel="Custom field label"
          placeholder="Field label"
          value={label}
          onChangeText={(text) => onChange({ label: text })}
        />
      )}
      <TextField
        label="Value"
        accessibilityLabel={`Value for ${kind}`}
        placeholder="Enter value"
        value={value}
        maxLength={120}
        onChangeText={(text) => onChange({ value: text.slice(0, 120) })}
      />
      {hasIcon && (
        <View style={styles.line}>
          {(Object.keys(icons) as BcgAdditionalField['icon'][]).map((name) => (
            <IconButton
              key={name}
              icon={icons[name]}
              label={`Icon ${name}`}
              size={20}
              color={name === icon ? 'accent' : 'mutedText'}
              onPress={() => onChange({ icon: name })}
            />
          ))}
        </View>
      )}
    </Card>
  );
}

const styles = StyleSheet.create({
  group: { gap: spacing.snug },
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.small, rowGap: 10 },
  card: { gap: spacing.snug },
  line: { flexDirection: 'row', alignItems: 'center' },
  fill: { flex: 1 },
});
