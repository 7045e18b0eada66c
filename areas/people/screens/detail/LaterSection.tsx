import { Card } from '@/ui/Card';
import { Text } from '@/ui/Text';

/** Keeps the place of what contacts will show of themselves. */
export const LaterSection = ({ title }: { title: string }) => (
  <Card>
    <Text variant="strong">{title}</Text>
    <Text variant="note" color="mutedText">
      Comes with a later version.
    </Text>
  </Card>
);
