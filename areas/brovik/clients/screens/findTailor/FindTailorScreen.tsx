/*
 * Frames the search for tailors with a heading and three segments, and shows the section that is
 * selected. The choice is kept in the findTailor state, not in the component: a tap writes it
 * there, and useSlice brings it back to redraw the screen.
 */
import { StyleSheet, View } from 'react-native';

import { SectionLabel } from '@/ui/SectionLabel';
import { Segments } from '@/ui/Segments';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { useSlice, useWorkspace } from '../../../workspace/screens/useWorkspace';
import { WorkspacePage } from '../../../workspace/screens/WorkspacePage';
import { findTailor } from '../../handshakes/findTailor';
import { Following } from './Following';
import { Handshakes } from './Handshakes';
import { ReceivedCards } from './ReceivedCards';

/** Where clients find tailors, and keep those that they know. */
export function FindTailorScreen() {
  const workspace = useWorkspace();
  // Since the section is shared state, other code can switch it, and the choice outlasts this
  // screen's own mounting.
  const section = useSlice(findTailor, (now) => now.findTailorSection);
  // The segment values must match the three tests below them. A value without a test would leave
  // the space under the segments empty, as there is no fallback.
  return (
    <WorkspacePage>
      <View>
        <Text variant="title">Find a Tailor</Text>
        <Text variant="note" color="mutedText">
          Search by ID or manage your tailor relationships below.
        </Text>
      </View>
      <View style={styles.group}>
        <SectionLabel>Work Center</SectionLabel>
        <Segments
          segments={[
            { value: 'businessCard', label: 'Received Cards' },
            { value: 'handshake', label: 'Handshakes' },
            { value: 'following', label: 'Following' },
          ]}
          selected={section}
          onSelect={(findTailorSection) => findTailor.change(workspace, { findTailorSection })}
        />
      </View>
      {section === 'businessCard' && <ReceivedCards />}
      {section === 'handshake' && <Handshakes />}
      {section === 'following' && <Following />}
    </WorkspacePage>
  );
}

const styles = StyleSheet.create({ group: { gap: spacing.small } });
