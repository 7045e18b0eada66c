/*
 * Small building blocks for the tool panels: a titled group, a grid of tools, a stepper and a
 * section that folds. Values stay with the caller, who passes in what to show and is told of
 * presses. The one state kept here is whether a Disclosure is open.
 */
import { type ReactNode, useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { CountBadge } from '@/ui/CountBadge';
import { Icon, type IconName } from '@/ui/Icon';
import { IconButton } from '@/ui/IconButton';
import { SectionLabel } from '@/ui/SectionLabel';
import { Text } from '@/ui/Text';
import { Touchable } from '@/ui/Touchable';
import { radii, sizes, spacing, useColors } from '@/ui/theme';

interface GroupProps {
  label?: string;
  note?: string;
  children: ReactNode;
}

/** Tools that belong together. */
export function Group({ label, note, children }: GroupProps) {
  return (
    <View style={styles.group}>
      {label && <SectionLabel>{label}</SectionLabel>}
      {note && (
        <Text variant="caption" color="mutedText">
          {note}
        </Text>
      )}
      {children}
    </View>
  );
}

/**
 * Wraps its tools into rows; how many fit in one follows from the widths in the tool style below.
 */
export const ToolGrid = ({ children }: { children: ReactNode }) => (
  <View style={styles.grid}>{children}</View>
);

interface ToolProps {
  icon: IconName;
  label: string;
  /** On for what is switched on, or chosen among others. */
  active?: boolean;
  disabled?: boolean;
  onPress: () => void;
}

/** One thing to do with the card: four stand in a row. */
export function Tool({ icon, label, active, disabled, onPress }: ToolProps) {
  // Leave active out for a plain action: aria-pressed then stays undefined. With false, the tool
  // is marked as a switch that is off.
  const colors = useColors();
  return (
    <Touchable
      aria-pressed={active}
      disabled={disabled}
      onPress={onPress}
      style={[
        styles.tool,
        { backgroundColor: active ? colors.pressed : colors.surface },
        disabled && styles.disabled,
      ]}
    >
      <Icon name={icon} size={22} color={active ? 'accent' : 'softText'} />
      <Text variant="caption" color="softText" style={styles.toolLabel}>
        {label}
      </Text>
    </Touchable>
  );
}

interface StepperProps {
  /** What is changed, and how it is now. */
  label: string;
  /**
   * Names for the two buttons, which show only an icon; less belongs to the minus and more to the
   * plus.
   */
  less: string;
  more: string;
  disabled?: boolean;
  /**
   * Gets the direction only. The size of a step and its limits are the caller's to decide, and
   * disabled switches off both buttons together.
   */
  onStep: (direction: 1 | -1) => void;
}

/** A value between two buttons. */
export function Stepper({ label, less, more, disabled, onStep }: StepperProps) {
  const colors = useColors();
  return (
    <View style={[styles.stepper, { backgroundColor: colors.surface }]}>
      <Text variant="label" color="softText" style={styles.fill}>
        {label}
      </Text>
      <IconButton
        icon="remove"
        label={less}
        size={20}
        disabled={disabled}
        onPress={() => onStep(-1)}
      />
      <IconButton icon="add" label={more} size={20} disabled={disabled} onPress={() => onStep(1)} />
    </View>
  );
}

interface DisclosureProps {
  label: string;
  /** The colour that it is about. */
  swatch?: string;
  icon?: IconName;
  /** What waits in there. */
  count?: number;
  /**
   * Read at the first render only. A later change of this prop neither opens nor folds the
   * section.
   */
  startsOpen?: boolean;
  children: ReactNode;
}

/** Tools that take much room and stay folded until they are wanted. */
export function Disclosure({
  label,
  swatch,
  icon,
  count = 0,
  startsOpen = false,
  children,
}: DisclosureProps) {
  const colors = useColors();
  // Folding removes the children from the tree, so any state of their own starts afresh when the
  // section is opened again. What must last belongs above it.
  const [isOpen, setOpen] = useState(startsOpen);
  // A count of 0 gives no accessibility value, so a screen reader is not told of an empty number.
  return (
    <View style={[styles.disclosure, { backgroundColor: colors.surface }]}>
      <Touchable
        accessibilityLabel={label}
        accessibilityValue={count ? { text: String(count) } : undefined}
        aria-expanded={isOpen}
        onPress={() => setOpen(!isOpen)}
        style={styles.summary}
      >
        {swatch && (
          <View style={[styles.swatch, { backgroundColor: swatch, borderColor: colors.outline }]} />
        )}
        {icon && <Icon name={icon} size={20} color="softText" />}
        <Text variant="label" style={styles.fill}>
          {label}
        </Text>
        <CountBadge count={count} />
        <Icon name={isOpen ? 'chevron-up' : 'chevron-down'} size={16} color="mutedText" />
      </Touchable>
      {isOpen && <View style={styles.content}>{children}</View>}
    </View>
  );
}

/**
 * Four tools at a basis of 22% take 88% of a row and leave 12% for the three gaps between them; a
 * fifth would come to 110% and wraps. The maximum of 25% keeps a lone tool in the last row from
 * growing across its whole width.
 */
const styles = StyleSheet.create({
  group: { gap: spacing.small },
  grid: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.small },
  tool: {
    flexGrow: 1,
    flexBasis: '22%',
    maxWidth: '25%',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 4,
    minHeight: 68,
    paddingHorizontal: 2,
    paddingVertical: spacing.small,
    borderRadius: radii.medium,
  },
  toolLabel: { textAlign: 'center' },
  disabled: { opacity: 0.4 },
  stepper: {
    flexDirection: 'row',
    alignItems: 'center',
    minHeight: sizes.touch,
    paddingLeft: 14,
    borderRadius: radii.medium,
  },
  fill: { flex: 1 },
  disclosure: { borderRadius: radii.medium, overflow: 'hidden' },
  summary: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.snug,
    minHeight: 48,
    paddingHorizontal: 14,
  },
  swatch: { width: 24, height: 24, borderWidth: 1, borderRadius: radii.small },
  content: { gap: spacing.snug, padding: 14, paddingTop: spacing.tiny },
});
