import { Card } from '@/ui/Card';
import { IconTile } from '@/ui/IconTile';
import { ListRow } from '@/ui/ListRow';
import { openTab } from '../../workspace/frame';
import { useWorkspace } from '../../workspace/screens/useWorkspace';
import { designs } from '../designs';

/** The way to the studio, which has no tab. */
export function TryOnEntry() {
  const workspace = useWorkspace();
  const open = () => {
    designs.change(workspace, { selected: '' });
    openTab(workspace, 'tamsel2m');
  };
  return (
    <Card padded={false}>
      <ListRow
        inset
        chevron
        title="AI Fashion TryOn"
        note="See your fabric and style on your body before your tailor cuts the material."
        leading={<IconTile icon="sparkles-outline" tint="mauve" />}
        onPress={open}
      />
    </Card>
  );
}
