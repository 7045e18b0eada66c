/*
 * Builds the preview tab: a design check with its findings, followed by the publishing, export and
 * management tools. The check button calls checkWarnings with the studio, while warnings and
 * recommendations are read from the studio state, so the lists follow whatever that state holds.
 * Reading them changes nothing on the card; the alignment button inside a recommendation does, by
 * running an editor operation.
 */
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { ListRow } from '@/ui/ListRow';
import { Text } from '@/ui/Text';
import { checkWarnings } from '../../../studio/checkDesign';
import { runEditorOperation } from '../../../studio/editing';
import { useIsBusy, useStudio, useStudioState } from '../../studioContext';
import { Group } from '../controls';
import { ExportTools } from './ExportTools';
import { ManagingTools } from './ManagingTools';
import { PublishingTools } from './PublishingTools';

/**
 * Further warnings are cut off without a hint: of 7, the first 5 show.
 */
const mostWarnings = 5;
/**
 * Counts recommendations of both sides together, as the list is not split by side before it is
 * cut.
 */
const mostRecommendations = 8;

/**
 * Keyed by recommendation code. A code without an entry looks up undefined, so its row simply gets
 * no note; ALIGN_TEXT is such a code and offers a button instead.
 */
const helpFor: Record<string, string> = {
  INCREASE_SPACING: 'Use Layout → Move Up/Down to adjust the spacing.',
  REPLACE_PLACEHOLDER: 'Select the labelled text in Typography and replace the placeholder.',
};

/** Looks at the card as those will who get it, and hands it out. */
export function PreviewTools() {
  const studio = useStudio();
  const disabled = useIsBusy();
  const warnings = useStudioState((state) => state.warnings);
  // An ALIGN_TEXT entry gets its button only with exactly two element ids, since both are passed
  // to the align operation. The operation carries the recommendation's own side, which need not be
  // the one being edited, and lines the elements up at their left edge.
  const recommendations = useStudioState((state) => state.recommendations);
  return (
    <>
      <Button
        kind="quiet"
        icon="checkmark-done-outline"
        label="Check design"
        disabled={disabled}
        onPress={() => void checkWarnings(studio)}
      />
      {warnings.length > 0 && (
        <Card padded={false}>
          {warnings.slice(0, mostWarnings).map(({ code, detail }, place) => (
            <ListRow key={place} inset separator={place > 0} title={detail} note={code} />
          ))}
        </Card>
      )}
      {recommendations.length > 0 && (
        <Group
          label="F.10 — DESIGN ASSISTANCE"
          note="Suggestions do not modify your card unless you apply a specific action."
        >
          <Card padded={false}>
            {recommendations
              .slice(0, mostRecommendations)
              .map(({ code, side, detail, elementIds }, place) => (
                <ListRow
                  key={place}
                  inset
                  separator={place > 0}
                  title={`${side.toUpperCase()} · ${detail}`}
                  note={helpFor[code]}
                >
                  {code === 'ALIGN_TEXT' && elementIds.length === 2 && (
                    <Button
                      compact
                      kind="link"
                      label={`Align ${side} text`}
                      disabled={disabled}
                      onPress={() =>
                        void runEditorOperation(studio, {
                          action: 'align',
                          side,
                          elementIds,
                          edge: 'left',
                        })
                      }
                    />
                  )}
                </ListRow>
              ))}
          </Card>
        </Group>
      )}
      <PublishingTools />
      <ExportTools />
      <ManagingTools />
      <Text variant="caption" color="mutedText">
        Editing history is saved on the secure BCG development server after each operation.
        Published cards are unaffected until you save the current revision.
      </Text>
    </>
  );
}
