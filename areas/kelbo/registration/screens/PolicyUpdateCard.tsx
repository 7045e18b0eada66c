/*
 * Shows one policy update of a business and collects what it asks for. Typed answers stay in a
 * draft, apart from those stored with the update; the two are merged for display, while saving and
 * submitting receive just the typed ones together with `onSaved`. Files bypass the draft and go to
 * `addUpdateEvidence` as soon as a source is chosen. The update's status decides whether the
 * requirements can be answered, are only shown, or give way to a closing sentence.
 */
import { StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';

import type { FormData } from '@/contract/kelbo/forms';
import {
  answerableStatuses,
  evidenceSlotOf,
  fieldOfRequirement,
  type KelboPolicyRequirement,
  type KelboPolicyUpdate,
} from '@/contract/kelbo/ownBusinesses';
import { useDraft } from '@/store/useDraft';
import { Button } from '@/ui/Button';
import { Spinner } from '@/ui/Spinner';
import { Text } from '@/ui/Text';
import { radii, spacing, useColors } from '@/ui/theme';
import { draftName } from '../../workspace/desk';
import { PanelCard } from '../../workspace/screens/kit';
import { useDesk } from '../../workspace/screens/useDesk';
import { addUpdateEvidence, policyTasks, saveUpdate, submitUpdate } from '../policyUpdates';
import { AddEvidence, EvidenceFiles } from './EvidenceFiles';
import { FormFields } from './FormFields';

/**
 * A status without an entry leaves the text after the policy version empty.
 */
const labels: Record<string, string> = {
  required: 'Update required',
  in_progress: 'In progress',
  submitted: 'Sent to Ridaviv Ozozaz',
  changes_requested: 'More information requested',
  accepted: 'Accepted',
  superseded: 'Replaced by a newer policy',
};

/** In place of the requirements. */
const outcomes: Record<string, string> = {
  accepted:
    'This registration now satisfies this policy update. Your original business registration remains unchanged.',
  submitted:
    'Ridaviv Ozozaz is reviewing the additional information. You do not need to register the business again.',
};

/** What a new rule asks of a business. */
export function PolicyUpdateCard({ update }: { update: KelboPolicyUpdate }) {
  const colors = useColors();
  const desk = useDesk();
  // Holds the ids of updates with work under way. The spinner and the text fields look for this
  // update's own id, but the buttons wait until the list is empty, so work on one update also
  // holds back saving and submitting another.
  const busy = useStore(policyTasks(desk).store, (state) => state.busy);
  const { id, title, policy_version, status, summary, request_message, decision_reason } = update;
  // Governs the border, the two buttons, the choice of files and whether fields can be edited. A
  // status that is neither answerable nor listed in `outcomes` still shows its requirements, but
  // for reading only.
  const isAnswerable = answerableStatuses.includes(status);
  // The update's id is part of the draft's name, so answers to several updates don't mix.
  // `onAnswer` below merges each change into the latest draft through a function, so two changes
  // before the next render are both kept.
  const [typed, setTyped, onSaved] = useDraft<FormData>(draftName(desk, `policy:${id}`), {});
  // When there is one, it replaces the requirements and the buttons alike, whatever `isAnswerable`
  // says.
  const outcome = outcomes[status];
  return (
    <PanelCard style={isAnswerable && { borderWidth: 1, borderColor: colors.pending }}>
      <View style={styles.line}>
        <View style={styles.fill}>
          <Text variant="strong">{title}</Text>
          <Text variant="note" color="mutedText">
            {`Policy v${policy_version} · ${labels[status] ?? ''}`}
          </Text>
        </View>
        {busy.includes(id) && <Spinner size={18} />}
      </View>
      <Text color="softText">{summary}</Text>
      {request_message !== '' && <Text>{request_message}</Text>}
      {decision_reason !== '' && (
        <View style={[styles.message, { backgroundColor: colors.raised }]}>
          <Text variant="label">Ridaviv Ozozaz message</Text>
          <Text>{decision_reason}</Text>
        </View>
      )}
      {outcome ? (
        <Text variant="note" color="mutedText">
          {outcome}
        </Text>
      ) : (
        <>
          <Text variant="strong">New requirements</Text>
          {update.requirements.map((requirement) => (
            <Requirement
              key={requirement.key}
              update={update}
              requirement={requirement}
              isAnswerable={isAnswerable}
              answers={{ ...update.answers, ...typed }}
              onAnswer={(changes) => setTyped((now) => ({ ...now, ...changes }))}
            />
          ))}
          {isAnswerable && (
            <>
              <Button
                compact
                label="Submit policy update"
                disabled={busy.length > 0}
                onPress={() => submitUpdate(desk, update, { typed, onSaved })}
              />
              <Button
                compact
                kind="outlined"
                label="Save progress"
                disabled={busy.length > 0}
                onPress={() => saveUpdate(desk, update, { typed, onSaved })}
              />
            </>
          )}
        </>
      )}
    </PanelCard>
  );
}

interface RequirementProps {
  update: KelboPolicyUpdate;
  requirement: KelboPolicyRequirement;
  isAnswerable: boolean;
  /**
   * Stored answers with the typed ones laid over them: stored `{ city: 'Oslo', phone: '1' }` and
   * typed `{ city: 'Bergen' }` show Bergen and 1.
   */
  answers: FormData;
  onAnswer: (changes: FormData) => void;
}

/**
 * Draws one requirement, either as a list of files or as a form field made by
 * `fieldOfRequirement`. The update keeps its files in a single list, and `evidenceSlotOf` picks
 * out those of this requirement; a file stored under any other slot wouldn't show here.
 */
function Requirement({ update, requirement, isAnswerable, answers, onAnswer }: RequirementProps) {
  const desk = useDesk();
  const busy = useStore(policyTasks(desk).store, (state) => state.busy);
  const { key, label, description, type, required } = requirement;
  const isEvidence = type === 'evidence';
  // Kept in a constant because both branches use it in different places: above the files, but
  // below a form field. An empty description makes it `false`, which React doesn't draw.
  const explanation = description !== '' && (
    <Text variant="note" color="mutedText">
      {description}
    </Text>
  );
  return (
    <View style={styles.requirement}>
      {isEvidence ? (
        <>
          <Text variant="label">{required ? `${label} *` : label}</Text>
          {explanation}
          <EvidenceFiles
            files={update.evidence.filter(({ slot }) => slot === evidenceSlotOf(key))}
            received="Received · awaiting Ridaviv Ozozaz review"
          />
          {isAnswerable && (
            <AddEvidence
              subject={label}
              disabled={busy.length > 0}
              onAdd={(source) => addUpdateEvidence(desk, update, requirement, source)}
            />
          )}
        </>
      ) : (
        <>
          <FormFields
            fields={[fieldOfRequirement(requirement)]}
            form={answers}
            disabled={!isAnswerable || busy.includes(update.id)}
            onChange={onAnswer}
          />
          {explanation}
        </>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  line: { flexDirection: 'row', alignItems: 'center', gap: spacing.small },
  fill: { flex: 1 },
  message: { gap: spacing.tiny, padding: spacing.snug, borderRadius: radii.small },
  requirement: { gap: spacing.small },
});
