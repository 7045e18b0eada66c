/*
 * Offers the studio as a card with a single row. A press hands the current workspace to
 * `openStudio`; the card keeps no state of its own.
 */
import { Card } from '@/ui/Card';
import { IconTile } from '@/ui/IconTile';
import { ListRow } from '@/ui/ListRow';
import { useWorkspace } from '../../workspace/screens/useWorkspace';
import { openStudio } from '../designs';

export function TryOnEntry() {
  const workspace = useWorkspace();
  return (
    <Card padded={false}>
      <ListRow
        inset
        chevron
        title="AI Fashion TryOn"
        note="See your fabric and style on your body before your tailor cuts the material."
        leading={<IconTile icon="sparkles-outline" tint="mauve" />}
        onPress={() => openStudio(workspace)}
      />
    </Card>
  );
}
