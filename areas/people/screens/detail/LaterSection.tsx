import { Card } from '@/ui/Card';
import { Text } from '@/ui/Text';

/** Announces a section of a later version. */
export const LaterSection = ({ title }: { title: string }) => (
  <Card>
    <Text variant="strong">{title}</Text>
    <Text variant="note" color="mutedText">
      Comes with a later version.
    </Text>
  </Card>
);
