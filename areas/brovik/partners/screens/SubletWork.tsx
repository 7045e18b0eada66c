import { Image } from 'expo-image';
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { formatMoment } from '@/base/dates';
import type { PickedMedia } from '@/platform/media/imageLibrary';
import { sharedFileAddress } from '@/server/storageDownloads';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { PictureField } from '@/ui/forms/PictureField';
import { Icon } from '@/ui/Icon';
import { Text } from '@/ui/Text';
import { TextField } from '@/ui/TextField';
import { radii, spacing } from '@/ui/theme';
import type { BrovikSublet } from '../../records/work/sublets';
import { useSlice, useWorkspace } from '../../workspace/screens/useWorkspace';
import { isActive, isOver } from '../scopes';
import { loadSubletRecords, subletDesk } from '../subletDesk';
import { newestNotice, subletNotices } from '../subletNotices';
import {
  inWords,
  roleIn,
  saveSubletProgress,
  subletNextStep,
  subletWorkflowSteps,
  takeSubletStep,
} from '../subletSteps';
import { useSubletTask } from './useSubletTask';

/** How far a sublet has come, and what either side does next. */
export function SubletWork({ sublet }: { sublet: BrovikSublet }) {
  const workspace = useWorkspace();
  const { id } = sublet;
  const newest = useSlice(subletNotices, newestNotice);
  useEffect(() => {
    const load = () =>
      loadSubletRecords(workspace, id).catch((error) =>
        console.warn('[Brovik] sublet records not loaded', error),
      );
    void load();
    return workspace.onRefresh(load);
  }, [workspace, id, newest]);
  const reached = subletWorkflowSteps.findIndex(([status]) => status === sublet.status);
  return (
    <>
      <Card style={styles.card}>
        <View>
          <Text variant="heading">Production Workflow</Text>
          <Text variant="note" color="mutedText">
            The receiving T/B controls production steps through Returned. The originating T/B alone
            approves the return and completes the Sublet.
          </Text>
        </View>
        <View style={styles.steps}>
          {subletWorkflowSteps.map(([status, label, time], index) => {
            const reachedAt = sublet[time];
            const isReached = index <= reached || Boolean(reachedAt);
            return (
              <View
                key={status}
                accessible
                aria-label={`${label}: ${isReached ? 'done' : 'not yet'}`}
                style={styles.step}
              >
                <Icon
                  name={isReached ? 'checkmark-circle' : 'ellipse-outline'}
                  size={20}
                  color={isReached ? 'ready' : 'disabledText'}
                />
                <View style={styles.fill}>
                  <Text variant="note" color={isReached ? 'text' : 'mutedText'}>
                    {label}
                  </Text>
                  {reachedAt && (
                    <Text variant="caption" color="mutedText">
                      {formatMoment(Date.parse(reachedAt))}
                    </Text>
                  )}
                </View>
              </View>
            );
          })}
        </View>
        <StepControl sublet={sublet} />
      </Card>
      <Progress key={id} sublet={sublet} />
      <AuditTrail sublet={sublet} />
    </>
  );
}

/** What happened last, or all of it once the work has ended. */
function AuditTrail({ sublet }: { sublet: BrovikSublet }) {
  const events = useSlice(subletDesk, (now) => now.records[sublet.id]?.audit) ?? [];
  const actors: Record<string, string> = {
    '': 'System',
    [sublet.originBusinessUid]: 'Originating T/B',
    [sublet.receivingBusinessUid]: 'Receiving T/B',
  };
  return (
    <Card style={styles.card}>
      <Text variant="heading">Sublet Audit Trail · {events.length}</Text>
      {!events.length && (
        <Text variant="note" color="softText">
          No audit events loaded.
        </Text>
      )}
      {(isOver(sublet) ? events : events.slice(-8)).map((event) => {
        const { id, actorBusinessUid, fromStatus, toStatus, occurredAt } = event;
        const facts = [
          actors[actorBusinessUid] ?? actorBusinessUid,
          occurredAt ? formatMoment(Date.parse(occurredAt)) : 'Recorded event',
          (fromStatus || toStatus) && `${inWords(fromStatus) || '—'} → ${inWords(toStatus) || '—'}`,
        ];
        return (
          <View key={id}>
            <Text variant="label">{inWords(event.eventType) || 'audit event'}</Text>
            <Text variant="caption" color="mutedText">
              {facts.filter(Boolean).join(' · ')}
            </Text>
          </View>
        );
      })}
    </Card>
  );
}

const endings: Record<string, string> = {
  completed: 'SUBLET WORKFLOW COMPLETED',
  cancelled: 'The office has cancelled this Sublet.',
  disputed: 'The office is looking into this Sublet.',
};

function StepControl({ sublet }: { sublet: BrovikSublet }) {
  const workspace = useWorkspace();
  const title = 'Sublet Workflow Failed';
  const take = useSubletTask(title, 'Unable to update Sublet production status.');
  const step = subletNextStep(sublet);
  if (step?.role === roleIn(workspace.me, sublet)) {
    return (
      <Button
        label={step.label}
        busy={take.isBusy}
        onPress={() => void take.run(() => takeSubletStep(workspace, sublet))}
      />
    );
  }
  const side = step?.role === 'origin' ? 'originating' : 'receiving';
  return (
    <Text variant="label" color="softText">
      {step ? `Waiting for ${side} T/B.` : endings[sublet.status]}
    </Text>
  );
}

function Progress({ sublet }: { sublet: BrovikSublet }) {
  const { me } = useWorkspace();
  const entries = useSlice(subletDesk, (now) => now.records[sublet.id]?.progress) ?? [];
  return (
    <Card style={styles.card}>
      <View>
        <Text variant="heading">Progress Evidence · {entries.length}</Text>
        <Text variant="note" color="mutedText">
          Append-only production notes and photos. The originating T/B can see every update with its
          timestamp and production stage.
        </Text>
      </View>
      {!entries.length && (
        <Text variant="note" color="softText">
          No production progress evidence has been added yet.
        </Text>
      )}
      {entries.map(({ id, note, photoUrl, statusSnapshot, createdAt }) => (
        <View key={id} style={styles.entry}>
          <Text variant="caption" color="mutedText">
            {createdAt && formatMoment(Date.parse(createdAt))} · Stage: {inWords(statusSnapshot)}
          </Text>
          {note !== '' && <Text variant="note">{note}</Text>}
          {photoUrl !== '' && (
            <Image
              accessibilityLabel="Progress photo"
              source={sharedFileAddress(photoUrl)}
              contentFit="cover"
              style={styles.photo}
            />
          )}
        </View>
      ))}
      {me === sublet.receivingBusinessUid && isActive(sublet) && <AddProgress sublet={sublet} />}
    </Card>
  );
}

function AddProgress({ sublet }: { sublet: BrovikSublet }) {
  const workspace = useWorkspace();
  const [note, setNote] = useState('');
  const [photos, setPhotos] = useState<PickedMedia[]>([]);
  const save = useSubletTask('Progress Evidence Failed', 'Unable to save production progress.');
  const add = async () => {
    const isSaved = await save.run(() => saveSubletProgress(workspace, sublet, note, photos[0]));
    if (!isSaved) return;
    setNote('');
    setPhotos([]);
  };
  return (
    <>
      <TextField
        multiline
        label="Add Production Update"
        placeholder="What has been completed, what is in progress, or what needs attention?"
        value={note}
        editable={!save.isBusy}
        onChangeText={setNote}
      />
      <PictureField
        label="Photo"
        name="Photo"
        pictures={photos}
        onChange={(chosen) => setPhotos(chosen as PickedMedia[])}
      />
      <Button
        kind="quiet"
        label="Save Update"
        disabled={!note.trim() && !photos.length}
        busy={save.isBusy}
        onPress={() => void add()}
      />
    </>
  );
}

const styles = StyleSheet.create({
  card: { gap: spacing.snug },
  fill: { flex: 1 },
  steps: { flexDirection: 'row', flexWrap: 'wrap', rowGap: spacing.snug },
  step: { flexDirection: 'row', alignItems: 'center', width: '50%', gap: spacing.small },
  entry: { gap: spacing.tiny },
  photo: { height: 180, borderRadius: radii.medium },
});
