/*
 * Makes a whole list row act as a switch. The `Toggle` at its end only draws the state; a press
 * hands the opposite of `value` to `onChange`, and the caller must pass it back.
 */
import { ListRow, type ListRowProps } from './ListRow';
import { Toggle } from './Toggle';

interface SwitchRowProps
  extends Pick<
    ListRowProps,
    'title' | 'accessibilityLabel' | 'note' | 'leading' | 'separator' | 'inset' | 'disabled'
  > {
  value: boolean;
  onChange: (value: boolean) => void;
}

export function SwitchRow({ value, onChange, ...row }: SwitchRowProps) {
  return (
    <ListRow
      {...row}
      accessibilityRole="switch"
      aria-checked={value}
      trailing={<Toggle isOn={value} isDisabled={row.disabled} />}
      onPress={() => onChange(!value)}
    />
  );
}
