/*
 * Shows one sublet as a timeline with a single control under it, followed by the partner's
 * contact, the caller's children, the progress reports and, outside an offer, the audit trail.
 * Timeline and control both follow from sublet.status: the table of workflow steps says what is
 * reached, and subletNextStep says who acts next. A press runs takeSubletStep inside
 * useSubletTask, which on failure alerts and reloads the sublets, so the view returns to the
 * stored status. The records are loaded here once, and the reason for a failed load is handed to
 * the progress panel.
 */
import type { PropsWithChildren } from 'react';
import { StyleSheet, View } from 'react-native';

import { formatRecent } from '@/base/dates';
import { useHour } from '@/server/useHour';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { CardTitle } from '@/ui/CardTitle';
import { Icon } from '@/ui/Icon';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import type { BrovikSublet } from '../../records/work/sublets';
import { useWorkspace } from '../../workspace/screens/useWorkspace';
import { isOver } from '../scopes';
import { roleIn, subletNextStep, subletWorkflowSteps, takeSubletStep } from '../subletSteps';
import { AuditTrail } from './AuditTrail';
import { Notice } from './Notice';
import { PartnerContact } from './PartnerContact';
import { SubletProgressPanel } from './SubletProgressPanel';
import { useSubletRecords } from './useSubletRecords';
import { useSubletTask } from './useSubletTask';

interface SubletWorkProps {
  sublet: BrovikSublet;
  /** Below the offer that it came of. */
  isInOffer?: boolean;
}

/** How far a sublet has come, what either side does next, and what was reported. */
export function SubletWork({
  sublet,
  isInOffer = false,
  children,
}: PropsWithChildren<SubletWorkProps>) {
  const problem = useSubletRecords(sublet.id);
  // The cancellation notice is for work still under way and goes once the sublet is over, even
  // though parentCancelledAt stays set. The key on the progress panel gives each sublet a fresh
  // one, so local state can't carry over from one sublet to another.
  return (
    <>
      {sublet.parentCancelledAt && !isOver(sublet) && <OrderCancelled sublet={sublet} />}
      <Card style={styles.card}>
        {isOver(sublet) ? (
          <CardTitle>Production Timeline</CardTitle>
        ) : (
          <View>
            <CardTitle>Production Workflow</CardTitle>
            <Text variant="note" color="mutedText">
              The receiving T/B controls production steps through Returned. The originating T/B
              alone approves the return and completes the Sublet.
            </Text>
          </View>
        )}
        <Steps sublet={sublet} />
        <StepControl sublet={sublet} isInOffer={isInOffer} />
      </Card>
      <PartnerContact sublet={sublet} />
      {children}
      <SubletProgressPanel key={sublet.id} sublet={sublet} problem={problem} />
      {!isInOffer && <AuditTrail sublet={sublet} />}
    </>
  );
}

function Steps({ sublet }: { sublet: BrovikSublet }) {
  const hour = useHour();
  // A status outside the workflow table, such as one that ends the work early, gives -1. No step
  // then counts as reached by position, and only the stored times can tick one.
  const reached = subletWorkflowSteps.findIndex(([status]) => status === sublet.status);
  return (
    <View style={styles.steps}>
      {subletWorkflowSteps.map(([status, label, time], index) => {
        const reachedAt = sublet[time];
        // Either proof is enough. With the third step current, reached is 2, so steps 0 to 2 are
        // ticked even where a time is missing. With reached at -1, a step that has its time stays
        // ticked, which keeps the history of work that was broken off.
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
              <Text
                variant={index === reached ? 'label' : 'note'}
                color={isReached ? 'text' : 'mutedText'}
              >
                {label}
              </Text>
              {reachedAt && (
                <Text variant="caption" color="mutedText">
                  {formatRecent(Date.parse(reachedAt), hour)}
                </Text>
              )}
            </View>
          </View>
        );
      })}
    </View>
  );
}

function OrderCancelled({ sublet }: { sublet: BrovikSublet }) {
  const { me } = useWorkspace();
  return (
    <Notice
      title="THE CLIENT’S ORDER WAS CANCELLED"
      note={
        roleIn(me, sublet) === 'origin'
          ? 'The other business has been told. Agree with it on what is done and owed. The work stays here until it is back.'
          : 'Agree with the other business on what is done and owed before you go on. Then give the work back as usual.'
      }
    />
  );
}

/**
 * Words for a sublet that has no next step. A status not listed here reads as completed, so
 * another unhappy ending needs its own entry.
 */
const endings: Record<string, string> = {
  cancelled: 'This Sublet was cancelled.',
  disputed: 'The office is looking into this Sublet.',
};

function StepControl({ sublet, isInOffer }: Required<SubletWorkProps>) {
  const workspace = useWorkspace();
  const title = 'Sublet Workflow Failed';
  const take = useSubletTask(title, 'Unable to update Sublet production status.');
  const step = subletNextStep(sublet);
  // The button appears only for the side whose turn it is. The other side, and both sides once no
  // step is left, get the line of text below instead.
  if (step?.role === roleIn(workspace.me, sublet)) {
    return (
      <>
        <Button
          label={step.label}
          busy={take.isBusy}
          onPress={() => void take.run(() => takeSubletStep(workspace, sublet))}
        />
        {sublet.status === 'returned' && (
          <Text variant="note" color="mutedText">
            If the work isn’t right, write to the other business first. It stays Returned until you
            approve it.
          </Text>
        )}
      </>
    );
  }
  const completed = isInOffer ? 'SUBLET COMPLETED' : 'SUBLET WORKFLOW COMPLETED';
  const side = step?.role === 'origin' ? 'originating' : 'receiving';
  // For a step of the receiving side this gives "Waiting for receiving T/B." inside an offer and
  // "WAITING FOR RECEIVING T/B" on the sublet's own page.
  const waiting = isInOffer ? `Waiting for ${side} T/B.` : `WAITING FOR ${side.toUpperCase()} T/B`;
  return (
    <Text variant="label" color="softText">
      {step ? waiting : (endings[sublet.status] ?? completed)}
    </Text>
  );
}

/**
 * Two steps of 50% fill a row exactly. Only rowGap is set between them, as a gap across would push
 * the second step onto a line of its own.
 */
const styles = StyleSheet.create({
  card: { gap: spacing.snug },
  fill: { flex: 1 },
  steps: { flexDirection: 'row', flexWrap: 'wrap', rowGap: spacing.snug },
  step: { flexDirection: 'row', alignItems: 'center', width: '50%', gap: spacing.small },
});
