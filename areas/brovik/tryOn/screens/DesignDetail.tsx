/*
 * Shows one kept design with its picture and analysis, and sends it to a tailor on request. The
 * design comes in as a prop; the component changes only the shared selection in `designs` and the
 * open tab. Sending runs as a task, which supplies the busy state and the text of the banner.
 */
import { Image } from 'expo-image';
import { StyleSheet, View } from 'react-native';

import { useTask } from '@/store/useTask';
import { Banner } from '@/ui/Banner';
import { Button } from '@/ui/Button';
import { EmptyState } from '@/ui/EmptyState';
import { ScreenHeader } from '@/ui/ScreenHeader';
import { Text } from '@/ui/Text';
import { radii, spacing } from '@/ui/theme';
import type { BrovikTamselDesign } from '../../records/work/designs';
import { leaveTab } from '../../workspace/frame';
import { useWorkspace } from '../../workspace/screens/useWorkspace';
import { WorkspacePage } from '../../workspace/screens/WorkspacePage';
import { designs, sendDesignToTailor } from '../designs';

/** A look that the client has kept. */
export function DesignDetail({ design }: { design: BrovikTamselDesign }) {
  const workspace = useWorkspace();
  // A picture that can't be read fails before the request form is changed, so pressing the button
  // again starts afresh.
  const sending = useTask('The pictures of this look could not be read. Try again.');
  const leave = () => {
    // Clears the selection that `saveTryOnDesign` makes, before the tab is left.
    designs.change(workspace, { selected: '' });
    leaveTab(workspace);
  };
  return (
    <View style={styles.fill}>
      <ScreenHeader
        title={design.title || 'TAMSEL2M Design'}
        note="Saved fashion render"
        onBack={leave}
      />
      <WorkspacePage>
        {design.generatedImage ? (
          <Image
            source={design.generatedImage}
            accessibilityLabel="Saved look"
            contentFit="contain"
            style={styles.picture}
          />
        ) : (
          <EmptyState icon="image-outline" title="No generated preview" />
        )}
        {design.analysisText !== '' && <Text color="softText">{design.analysisText}</Text>}
        {sending.problem !== '' && <Banner kind="error" message={sending.problem} />}
        <Button
          label="Send This Look To Tailor"
          busy={sending.isBusy}
          onPress={() => void sending.run(() => sendDesignToTailor(workspace, design))}
        />
      </WorkspacePage>
    </View>
  );
}

/**
 * The frame is 3 to 4, so 300 points of width give 400 of height; `contain` fits looks of other
 * shapes in whole.
 */
const styles = StyleSheet.create({
  fill: { flex: 1 },
  picture: {
    width: '100%',
    aspectRatio: 3 / 4,
    borderRadius: radii.large,
    marginBottom: spacing.tiny,
  },
});
