/*
 * Lets the person choose theme, spacing, layout and the panels of the dashboard. The page holds no
 * state of its own: it draws what the preferences store has, and each control passes its new value
 * to `change`, which updates the store and saves it. The store's update then draws the page again,
 * with no button to confirm.
 */
import { StyleSheet, View } from 'react-native';

import { Radio, RadioGroup } from '@/ui/forms/Radio';
import { Icon } from '@/ui/Icon';
import { ListRow } from '@/ui/ListRow';
import { SwitchRow } from '@/ui/SwitchRow';
import { Text } from '@/ui/Text';
import { radii, spacing, useColors } from '@/ui/theme';
import { defaultPreferences, type KelboTheme, kelboThemes } from '../preferences';
import { Heading, Section, Surface } from './kit';
import { useDesk, usePreferences } from './useDesk';

/**
 * `Object.keys` is typed as plain strings, hence the cast. The cards appear in the order in which
 * the palettes are declared.
 */
const themes = Object.keys(kelboThemes) as KelboTheme[];

/**
 * Each `name` has to be a key of `dashboardVisibility`: it picks the flag to show and the one to
 * change. It is also read out in the switch's label, as in "Show directory".
 */
const panels = [
  { name: 'businesses', title: 'My businesses' },
  { name: 'directory', title: 'Business directory' },
  { name: 'opportunities', title: 'Opportunities' },
] as const;

/** How the workspace looks on this phone. */
export function AppearancePage() {
  // Used without its object below, which works because `change` doesn't rely on `this`.
  const { change } = useDesk().workspace.kelbo.preferences;
  const { theme, compact, layoutMode, dashboardVisibility } = usePreferences();
  // A panel's switch copies all the flags before it sets its own, as `change` would otherwise drop
  // the other two. Restoring passes the complete defaults, so it replaces each field and is saved
  // like any other change.
  return (
    <>
      <Heading
        title="Appearance & Workspace"
        subtitle="Personalize how Kelbo looks on this device."
      />
      <Section title="Theme" />
      <RadioGroup style={styles.themes}>
        {themes.map((name) => (
          <ThemeCard
            key={name}
            name={name}
            isChosen={name === theme}
            onPress={() => change({ theme: name })}
          />
        ))}
      </RadioGroup>
      <Section title="Layout" />
      <Surface>
        <SwitchRow
          inset
          title="Compact spacing"
          note="Reduce space between elements"
          value={compact}
          onChange={(isOn) => change({ compact: isOn })}
        />
        <SwitchRow
          inset
          separator
          title="List layout"
          note="Stack dashboard cards vertically"
          value={layoutMode === 'list'}
          onChange={(isOn) => change({ layoutMode: isOn ? 'list' : 'cards' })}
        />
      </Surface>
      <Section title="Dashboard visibility" />
      <Surface>
        {panels.map(({ name, title }, index) => (
          <SwitchRow
            inset
            key={name}
            separator={index > 0}
            title={title}
            accessibilityLabel={`Show ${name}`}
            value={dashboardVisibility[name]}
            onChange={(isOn) =>
              change({ dashboardVisibility: { ...dashboardVisibility, [name]: isOn } })
            }
          />
        ))}
      </Surface>
      <Surface>
        <ListRow
          inset
          title="Restore default appearance"
          leading={<Icon name="refresh" color="accent" />}
          onPress={() => change(defaultPreferences)}
        />
      </Surface>
    </>
  );
}

interface ThemeCardProps {
  name: KelboTheme;
  isChosen: boolean;
  onPress: () => void;
}

function ThemeCard({ name, isChosen, onPress }: ThemeCardProps) {
  const colors = useColors();
  // The preview takes the colours of the theme it offers, while the card around it takes those in
  // use now. So each theme can be compared before it is chosen.
  const { bg, panel, accent, text } = kelboThemes[name];
  return (
    <Radio
      accessibilityLabel={name}
      isChosen={isChosen}
      onPress={onPress}
      style={[
        styles.theme,
        { backgroundColor: colors.surface, borderColor: isChosen ? colors.accent : colors.border },
      ]}
    >
      <View aria-hidden style={[styles.preview, { backgroundColor: bg }]}>
        <View style={[styles.sample, { backgroundColor: panel }]}>
          <View style={[styles.stroke, { backgroundColor: text }]} />
          <View style={[styles.stroke, styles.short, { backgroundColor: accent }]} />
        </View>
      </View>
      <Text variant="strong" style={styles.fill}>
        {name}
      </Text>
      {isChosen && <Icon name="checkmark-circle" color="accent" />}
    </Radio>
  );
}

const styles = StyleSheet.create({
  themes: { gap: spacing.small },
  theme: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.snug,
    padding: spacing.snug,
    borderWidth: 1,
    borderRadius: radii.medium,
  },
  preview: { width: 64, padding: 6, borderRadius: radii.small },
  sample: { gap: 5, padding: 7, borderRadius: 6 },
  stroke: { height: 4, borderRadius: 2 },
  short: { width: '55%' },
  fill: { flex: 1 },
});
