import type { IconName } from '@/ui/Icon';
import { IconTile } from '@/ui/IconTile';
import { ListRow } from '@/ui/ListRow';
import { SwitchRow } from '@/ui/SwitchRow';
import type { tints } from '@/ui/theme';

interface SettingRowProps {
  icon: IconName;
  tint?: keyof typeof tints;
  label: string;
  /** Below the label. */
  value?: string;
  onPress?: () => void;
  /** Makes the row a switch. */
  toggleValue?: boolean;
  onToggle?: (isOn: boolean) => void;
  /** For what can't be undone. */
  danger?: boolean;
  /** A line above. For every row of a card but the first. */
  separator?: boolean;
}

/** A row in one of the cards of Settings. */
export function SettingRow({
  icon,
  tint = 'mint',
  label,
  value,
  onPress,
  toggleValue,
  onToggle,
  danger = false,
  separator,
}: SettingRowProps) {
  const row = {
    inset: true,
    separator,
    title: label,
    note: value,
    color: danger ? 'dangerText' : 'text',
    leading: <IconTile icon={icon} tint={danger ? 'rose' : tint} />,
  } as const;
  if (toggleValue === undefined) {
    return <ListRow {...row} chevron={Boolean(onPress)} onPress={onPress} />;
  }
  return <SwitchRow {...row} value={toggleValue} onChange={(isOn) => onToggle?.(isOn)} />;
}
