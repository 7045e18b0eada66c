/*
 * Shows one value in a tappable row marked for editing, for the owner to handle.
 */
import { Cell } from '@/ui/records/Cells';
import { Text } from '@/ui/Text';

interface CorrectionLineProps {
  label: string;
  value: string;
  onPress: () => void;
}

/**
 * Capitalizes letters only at the start or after white space and leaves the rest alone: "12 main
 * street" becomes "12 Main Street". The value itself isn't changed.
 */
export const CorrectionLine = ({ label, value, onPress }: CorrectionLineProps) => (
  <Cell
    wide
    label={label.toUpperCase()}
    value={value.replace(/(^|\s)\p{Ll}/gu, (start) => start.toUpperCase())}
    trailing={
      <Text variant="label" color="accent">
        EDIT ›
      </Text>
    }
    onPress={onPress}
  />
);
