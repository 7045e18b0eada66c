/*
 * Holds the shared building blocks of the workspace's screens: headings, rows, cards, inputs and
 * the states shown before or instead of records. The pieces that depend on data read the desk's
 * store themselves, so a page only names its section. The panel pieces read the user's
 * preferences, and must agree on whether the layout is tight for their edges to line up.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View, type ViewProps } from 'react-native';

import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { translucent } from '@/ui/colors';
import { EmptyState } from '@/ui/EmptyState';
import { FieldGroup, PromptField } from '@/ui/forms/FieldGroup';
import { Icon, type IconName } from '@/ui/Icon';
import { ListRow } from '@/ui/ListRow';
import { Spinner } from '@/ui/Spinner';
import { Text } from '@/ui/Text';
import { Touchable } from '@/ui/Touchable';
import { type Colors, radii, spacing, typeScale, useColors } from '@/ui/theme';
import type { SectionName } from '../sections';
import { useDesk, useDeskState, useIsKnown, usePreferences } from './useDesk';

/** The first letters of the first two words. */
export const initials = (name: string): string =>
  name
    .trim()
    .split(/\s+/)
    .slice(0, 2)
    .map((word) => ([...word][0] ?? '').toUpperCase())
    .join('') || 'B';

interface HeadingProps {
  title: string;
  subtitle?: string;
}

/** Of a destination. */
export const Heading = ({ title, subtitle }: HeadingProps) => (
  <View style={styles.heading}>
    <Text variant="title">{title}</Text>
    {subtitle && (
      <Text variant="note" color="mutedText">
        {subtitle}
      </Text>
    )}
  </View>
);

/**
 * The two belong together: `Section` and `Empty` show their link or button only when both are
 * given, so an action without a handler never appears.
 */
interface ActionProps {
  action?: string;
  onPress?: () => void;
}

/** Above a group of records. */
export const Section = ({
  title,
  aside,
  action,
  onPress,
}: { title: string; aside?: string } & ActionProps) => (
  <View style={styles.section}>
    <Text variant="heading" style={styles.fill}>
      {title}
    </Text>
    {aside && (
      <Text variant="note" color="mutedText">
        {aside}
      </Text>
    )}
    {action && onPress && (
      <Touchable hitSlop={6} onPress={onPress} accessibilityLabel={action} style={styles.link}>
        <Text variant="label" color="accent">
          {`${action} ›`}
        </Text>
      </Touchable>
    )}
  </View>
);

/** Around rows. */
export function Surface(props: ViewProps) {
  // `style` comes after the spread, so the border replaces a style passed in by the caller. Other
  // props, such as children, go on to the card, and `padded` can be overridden.
  const colors = useColors();
  return (
    <Card padded={false} {...props} style={[{ borderWidth: 1, borderColor: colors.border }]} />
  );
}

interface RowProps {
  icon: IconName;
  title: string;
  detail?: string;
  onPress?: () => void;
  /**
   * A key of the theme's colors, not a color value, so that it follows the current theme.
   */
  tint?: keyof Colors;
  /** A line above, for every row but the first. */
  divider?: boolean;
}

/**
 * The chevron appears only with `onPress`, so a row that leads nowhere doesn't look as if it did.
 */
export const Row = ({ icon, title, detail, onPress, tint, divider }: RowProps) => (
  <ListRow
    inset
    title={title}
    note={detail}
    leading={<TintedIcon icon={icon} tint={tint} />}
    separator={divider}
    chevron={Boolean(onPress)}
    onPress={onPress}
  />
);

/**
 * One key colors both parts: the tile needs the actual value, to make it translucent, while `Icon`
 * takes the key itself.
 */
export function TintedIcon({ icon, tint = 'accent' }: { icon: IconName; tint?: keyof Colors }) {
  const colors = useColors();
  return (
    <View style={[styles.tile, { backgroundColor: translucent(colors[tint], 0.094) }]}>
      <Icon name={icon} size={20} color={tint} />
    </View>
  );
}

interface EmptyProps extends ActionProps {
  icon: IconName;
  title: string;
  detail: string;
}

export const Empty = ({ icon, title, detail, action, onPress }: EmptyProps) => (
  <Surface>
    <EmptyState icon={icon} title={title} note={detail}>
      {action && onPress && <Button compact label={action} onPress={onPress} />}
    </EmptyState>
  </Surface>
);

interface LoadStateProps {
  loading: boolean;
  failed: boolean;
  authenticated: boolean;
  onRetry: () => void;
}

/** In place of records that aren't there yet. Nothing once they are. */
export function LoadState({ loading, failed, authenticated, onRetry }: LoadStateProps) {
  // The order of the checks matters. Without a sign-in neither loading nor retrying is offered,
  // whatever the other flags say.
  if (!authenticated) {
    return (
      <Empty
        icon="lock-closed-outline"
        title="Sign in required"
        detail="Use your Orvanta account to access this workspace."
      />
    );
  }
  // Comes before the failure, so that an error left over from an earlier attempt is hidden while a
  // new one runs.
  if (loading) {
    return (
      <View accessibilityLiveRegion="polite" style={styles.loading}>
        <Spinner />
        <Text variant="note" color="mutedText">
          Loading…
        </Text>
      </View>
    );
  }
  return failed ? (
    <Empty
      icon="cloud-offline-outline"
      title="Unable to load"
      detail="Your records could not be retrieved."
      action="Try again"
      onPress={onRetry}
    />
  ) : null;
}

interface LoadedProps {
  section: SectionName;
  children: ReactNode;
}

/** Shows what belongs to a section of the workspace once that has loaded. */
export function Loaded({ section, children }: LoadedProps) {
  // `isLoading` covers the whole desk, whereas failures are listed per section. One failed section
  // therefore leaves the others visible, but any load that sets `isLoading` replaces the children
  // of them all, which unmounts them and loses their local state.
  const desk = useDesk();
  const isLoading = useDeskState((now) => now.isLoading);
  const hasFailed = useDeskState((now) => now.failures.includes(section));
  if (!isLoading && !hasFailed) return children;
  // Retrying calls the desk's `load`, not a load of this section alone. Sign-in is taken for
  // granted here, so the sign-in notice can't appear through this path.
  return <LoadState authenticated loading={isLoading} failed={hasFailed} onRetry={desk.load} />;
}

interface NoneProps {
  section: SectionName;
  text: string;
  /** Where the page has nothing else. */
  icon?: IconName;
}

/** Says that a section has no records, once that is known. */
export function None({ section, text, icon }: NoneProps) {
  // Before the section is known, an empty list could just mean that nothing has arrived. This
  // component doesn't look at the records: the caller must render it only when there are none.
  if (!useIsKnown(section)) return null;
  if (icon) return <EmptyState icon={icon} title={text} />;
  return (
    <Text variant="note" color="mutedText">
      {text}
    </Text>
  );
}

/** Around the content of a panel. Its shape follows the chosen layout. */
export function PanelCard({ style, ...others }: ViewProps) {
  // The list layout always brings both the square corners and the tight spacing, while `compact`
  // alone brings only the spacing. The caller's `style` comes last and so wins over both.
  const isList = usePreferences().layoutMode === 'list';
  return (
    <Card
      style={[styles.panel, isList && styles.square, useIsTight() && styles.tight, style]}
      {...others}
    />
  );
}

/**
 * Shared by `PanelCard` and `Divider`, whose padding and margin have to change together.
 */
function useIsTight(): boolean {
  const { compact, layoutMode } = usePreferences();
  return compact || layoutMode === 'list';
}

interface PanelInputProps {
  value: string;
  onChange: (text: string) => void;
  /** Inside while it is empty, then above what was typed. Also what screen readers say. */
  placeholder: string;
  /**
   * Also makes the field at least three lines of body text high: with a line height of 20 that
   * would be 60.
   */
  multiline?: boolean;
  maxLength?: number;
}

/**
 * `placeholder` and `onChange` are renamed for `PromptField`; the remaining props are passed on
 * under their own names.
 */
export const PanelInput = ({ placeholder, onChange, ...others }: PanelInputProps) => (
  <FieldGroup>
    <PromptField
      prompt={placeholder}
      onChangeText={onChange}
      style={others.multiline && styles.severalLines}
      {...others}
    />
  </FieldGroup>
);

/** Between the parts of a panel, from edge to edge. */
export function Divider() {
  const backgroundColor = useColors().border;
  // The negative margin cancels the padding of the surrounding card, so the line reaches its
  // edges. If the padding of `PanelCard` changes, this must change with it, or the line stops
  // short or sticks out.
  const marginHorizontal = -(useIsTight() ? spacing.snug : spacing.medium);
  return <View style={{ height: 1, marginHorizontal, backgroundColor }} />;
}

const styles = StyleSheet.create({
  heading: { gap: spacing.tiny },
  section: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.small,
    minHeight: 32,
    marginTop: spacing.small,
  },
  fill: { flex: 1 },
  link: { justifyContent: 'center', minHeight: 32, borderRadius: radii.small },
  tile: {
    alignItems: 'center',
    justifyContent: 'center',
    width: 36,
    height: 36,
    borderRadius: radii.tile,
  },
  loading: { alignItems: 'center', gap: spacing.small, padding: spacing.large },
  panel: { gap: spacing.snug },
  square: { borderRadius: 4 },
  tight: { gap: spacing.small, padding: spacing.snug },
  severalLines: { minHeight: 3 * typeScale.body.lineHeight },
});
