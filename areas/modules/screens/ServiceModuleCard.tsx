/*
 * Draws one module of the Services screen: icon, name, description, version and whatever its state
 * calls for. controlOf turns the module and its record into a single control, which both this card
 * and ModuleAction follow, so the button and the texts beside it agree. The card keeps no state of
 * its own and changes when it gets a new record.
 */
import { StyleSheet, useWindowDimensions, View } from 'react-native';

import { Card } from '@/ui/Card';
import { translucent } from '@/ui/colors';
import { Icon, type IconName } from '@/ui/Icon';
import { Text } from '@/ui/Text';
import { radii, spacing, useColors } from '@/ui/theme';
import { controlOf } from '../moduleControl';
import type { ModuleRegistryRecord } from '../moduleRecord';
import type { ServiceModuleDefinition } from '../serviceModules';
import { ModuleAction } from './ModuleAction';

interface ServiceModuleCardProps {
  module: ServiceModuleDefinition;
  record: ModuleRegistryRecord;
}

/** Icons for the catalogue's symbols. */
const iconBySymbol: Record<string, IconName> = { '✂️': 'cut-outline', '◈': 'diamond-outline' };

/** The width of "Business", so that no word breaks beside the button. */
const minNameWidth = 66;

export function ServiceModuleCard({ module, record }: ServiceModuleCardProps) {
  const colors = useColors();
  // The minimum width has to grow with the text: at a font scale of 1.5 it is 99 instead of 66.
  const { fontScale } = useWindowDimensions();
  // A symbol without an entry gives undefined, and the symbol itself is then drawn as text.
  const drawing = iconBySymbol[module.icon];
  const control = controlOf(module, record);
  // Any control that has a label shows it beside the version. Below that comes at most one extra:
  // the note while building, an install control's error unless it is empty, or the progress track
  // while busy. The track is left out while the percentage is null; 50 fills half of it.
  return (
    <Card style={styles.card}>
      <View style={[styles.line, styles.head]}>
        <View style={[styles.tile, { backgroundColor: translucent(colors.services, 0.12) }]}>
          {drawing ? (
            <Icon name={drawing} size={26} color="services" />
          ) : (
            <Text variant="heading" color="services" accessibilityRole="none">
              {module.icon}
            </Text>
          )}
        </View>
        <View style={[styles.fill, { minWidth: minNameWidth * fontScale }]}>
          <Text variant="heading">{module.name}</Text>
          <Text variant="note" color="softText">
            {module.subtitle}
          </Text>
        </View>
        <ModuleAction module={module} control={control} />
      </View>
      <Text variant="note" color="mutedText" numberOfLines={2} style={styles.description}>
        {module.description}
      </Text>
      <View style={styles.line}>
        <Text variant="caption" color="mutedText" style={styles.fill}>
          v{module.version}
        </Text>
        {'label' in control && (
          <Text
            variant="overline"
            color={control.kind === 'busy' ? 'accent' : 'mutedText'}
            accessibilityLiveRegion="polite"
          >
            {control.label}
          </Text>
        )}
      </View>
      {control.kind === 'building' && (
        <Text variant="note" color="mutedText" style={styles.message}>
          {control.note}
        </Text>
      )}
      {control.kind === 'install' && control.error !== '' && (
        <Text variant="note" color="dangerText" numberOfLines={3} style={styles.message}>
          {control.error}
        </Text>
      )}
      {control.kind === 'busy' && control.percent !== null && (
        <View style={[styles.track, { backgroundColor: colors.pressed }]}>
          <View
            style={[
              styles.progress,
              { width: `${control.percent}%`, backgroundColor: colors.accent },
            ]}
          />
        </View>
      )}
    </Card>
  );
}

/**
 * The track lies on the card's lower edge without taking room in the layout, and the card's hidden
 * overflow cuts it to the card's outline.
 */
const styles = StyleSheet.create({
  card: { overflow: 'hidden' },
  line: { flexDirection: 'row', alignItems: 'center', gap: 14 },
  // With large fonts the button takes a line of its own.
  head: { flexWrap: 'wrap' },
  fill: { flex: 1 },
  tile: {
    width: 48,
    height: 48,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radii.medium,
  },
  description: { marginTop: spacing.snug, marginBottom: 10 },
  message: { marginTop: spacing.small },
  track: { position: 'absolute', right: 0, bottom: 0, left: 0, height: 3 },
  progress: { height: 3 },
});
