import { Text } from '@/ui/Text';
import { DetailRow } from '../DetailRow';

interface CorrectionLineProps {
  label: string;
  value: string;
  separator: boolean;
  onPress: () => void;
}

export const CorrectionLine = ({ label, value, ...row }: CorrectionLineProps) => (
  <DetailRow
    {...row}
    label={label.toUpperCase()}
    value={value.replace(/(^|\s)\p{Ll}/gu, (start) => start.toUpperCase())}
    trailing={
      <Text variant="label" color="accent">
        EDIT ›
      </Text>
    }
  />
);
