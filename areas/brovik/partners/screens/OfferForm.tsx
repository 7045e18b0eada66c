/*
 * Draws the screen on which one order becomes a sublet offer: first the work scope, then the
 * receiving business, then the terms. The sections share one draft, read from subletDesk through
 * draftOf and changed through editDraft or toggleSubletStage, so the order is the one thing passed
 * down to them. A scope has to exist before partners are listed, and a relationship that matches a
 * linked business has to be in the draft before OfferTerms is drawn. Leaving the screen, by its
 * back button or by unmounting, empties parentOrderId on the desk.
 */
import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';

import { useBack } from '@/navigation/useBack';
import { Avatar } from '@/ui/Avatar';
import { Card } from '@/ui/Card';
import { Chip } from '@/ui/Chip';
import { Choices } from '@/ui/forms/Choices';
import { FormSection } from '@/ui/forms/FormSection';
import { RadioRow } from '@/ui/forms/Radio';
import { RecordHeader } from '@/ui/records/RecordHeader';
import { Text } from '@/ui/Text';
import { TextField } from '@/ui/TextField';
import { spacing } from '@/ui/theme';
import { linkedBusinesses } from '../../clients/book/colleagues';
import { titleOf } from '../../orders/orderFacts';
import type { BrovikOrder } from '../../records/work/orders';
import { useSlice, useWorkspace } from '../../workspace/screens/useWorkspace';
import { WorkspacePage } from '../../workspace/screens/WorkspacePage';
import { editDraft, toggleSubletStage } from '../offers';
import { findScopeConflicts, isActive, SUBLET_STAGE_OPTIONS, scopeText } from '../scopes';
import { draftOf, subletDesk } from '../subletDesk';
import { sublets } from '../sublets';
import { Notice } from './Notice';
import { OfferTerms } from './OfferTerms';
import { StatusText } from './StatusText';

/** Offers a part of an order, or all of it, to a partner. */
export function OfferForm({ order }: { order: BrovikOrder }) {
  const workspace = useWorkspace();
  const { relationshipId } = useSlice(subletDesk, draftOf);
  const partners = useSlice(linkedBusinesses, (now) => now.businessColleagues);
  // The id in the draft is looked up in the present list and not just tested for being filled. A
  // draft can outlive the screen, so its id may belong to a business that is no longer listed; the
  // terms then stay hidden until another one is picked.
  const hasReceiver = partners.some((each) => each.b2bRelationshipId === relationshipId);
  // Empties parentOrderId and touches no other field of the desk. The header's back button and
  // useBack get this same function, so both ways out leave the desk in the same state.
  const close = () => subletDesk.change(workspace, { parentOrderId: '' });
  useBack(close);
  // What is written stays with the order. The tab opens with its lists again.
  useEffect(() => () => subletDesk.change(workspace, { parentOrderId: '' }), [workspace]);
  return (
    <View style={styles.fill}>
      <RecordHeader
        title={titleOf(order)}
        note={order.serialNo}
        backLabel="Back to eligible Orders"
        onBack={close}
      />
      <WorkspacePage>
        <StatusText />
        <Notice
          title="SELECTED ORDER FOR SUBLET"
          note="Next: define exactly what part of this Order is being Sublet."
        >
          {order.clientName !== '' && <Text variant="strong">Client: {order.clientName}</Text>}
          <Text variant="label">Source authority confirmed</Text>
          <Text variant="note" color="softText">
            This Sublet starts from the existing Order. The client Order remains intact and owned by
            this registered T/B.
          </Text>
        </Notice>
        <WorkScope order={order} />
        <ReceivingBusiness />
        {hasReceiver && <OfferTerms order={order} />}
      </WorkspacePage>
    </View>
  );
}

/**
 * Lets the user choose between the whole job and parts of it, and shows below what the choice
 * comes to. The stage chips and the free text are drawn for 'parts' alone, and both add to the
 * same scope.
 */
function WorkScope({ order }: { order: BrovikOrder }) {
  const workspace = useWorkspace();
  // The inputs keep no state of their own. A tap or a typed letter goes to the draft and comes
  // back through this slice, which is also how ScopeState and ReceivingBusiness learn of it.
  const draft = useSlice(subletDesk, draftOf);
  // Choosing 'whole' empties the stages and the free text in the same edit, so no parts linger
  // behind a whole job. With two stages ticked and some text typed, a tap on 'whole' leaves
  // scopeItems as [] and customScope as ''. Going back to 'parts' changes the mode alone, so the
  // user starts with nothing ticked.
  return (
    <FormSection
      title="Work Scope"
      note="Choose the entire production job or only the exact production stages being delegated."
    >
      <Choices
        choices={[
          {
            value: 'whole',
            label: 'Entire Production Job',
            note: 'Delegate the complete production responsibility for this Order.',
          },
          {
            value: 'parts',
            label: 'Specific Production Scope',
            note: 'Delegate only selected stages while retaining the rest of the Order.',
          },
        ]}
        chosen={draft.scopeMode}
        onChoose={(scopeMode) =>
          editDraft(
            workspace,
            scopeMode === 'whole' ? { scopeMode, scopeItems: [], customScope: '' } : { scopeMode },
          )
        }
      />
      {draft.scopeMode === 'parts' && (
        <>
          <View style={styles.chips}>
            {SUBLET_STAGE_OPTIONS.map((stage) => (
              <Chip
                key={stage}
                isMultiple
                label={stage}
                selected={draft.scopeItems.includes(stage)}
                onPress={() => toggleSubletStage(workspace, stage)}
              />
            ))}
          </View>
          <TextField
            label="OTHER DEFINED WORK"
            placeholder="e.g. Button work, lining, applique..."
            value={draft.customScope}
            onChangeText={(customScope) => editDraft(workspace, { customScope })}
          />
        </>
      )}
      <ScopeState orderId={order.id} />
    </FormSection>
  );
}

/** Whether others have a part of it already. */
function ScopeState({ orderId }: { orderId: string }) {
  const draft = useSlice(subletDesk, draftOf);
  const all = useSlice(sublets, (now) => now.sublets);
  // Compares the draft with the sublets in the slice, so the notice changes when a sublet is added
  // or changes while the form is open. SendOffer makes the same call to lock its button, and the
  // two must keep using the same arguments to agree.
  const conflicts = findScopeConflicts(draft, orderId, all);
  const scope = scopeText(draft);
  // An empty scope is answered first, before conflicts are looked at, because there is nothing yet
  // to call taken or ready. ReceivingBusiness tests scopeText in the same way, so this notice and
  // its request to define the scope show together.
  if (!scope) return <Notice title="SCOPE REQUIRED" />;
  if (conflicts.length) {
    return (
      <Notice
        title="SCOPE ALREADY ACTIVE"
        color="dangerText"
        note={`Conflicts with ${conflicts.map(({ id }) => id).join(', ')}. Multiple child Sublets are allowed only when their active production scopes do not overlap.`}
      />
    );
  }
  // Reached only without conflicts, so these are active sublets of the same order that don't
  // overlap with the draft. Two of them give "2 other active child Sublets"; none gives an
  // undefined note, which Notice leaves out.
  const others = all.filter((each) => each.parentOrderId === orderId && isActive(each)).length;
  return (
    <Notice
      title="SCOPE READY"
      color="done"
      note={
        others > 0
          ? `${others} other active child Sublet${others === 1 ? '' : 's'} exist on this Order. This scope is independent and can proceed.`
          : undefined
      }
    >
      <Text variant="strong">{scope}</Text>
    </Notice>
  );
}

/**
 * Shows one of three things: a request for a scope, word that there is no linked business, or the
 * list to choose from. The scope is tested first, so a user without partners is still asked for
 * the scope before hearing of the handshake.
 */
function ReceivingBusiness() {
  const workspace = useWorkspace();
  const draft = useSlice(subletDesk, draftOf);
  const partners = useSlice(linkedBusinesses, (now) => now.businessColleagues);
  // Found in the same array that the rows are drawn from, so comparing objects with === is enough
  // to mark the chosen row. It is undefined while the draft's id matches nobody; no row is then
  // marked and the notice asks for a choice.
  const receiver = partners.find((each) => each.b2bRelationshipId === draft.relationshipId);
  return (
    <FormSection
      title="Receiving T/B"
      note="Only registered T/B businesses with an Active B2B handshake can receive this Sublet."
    >
      {!scopeText(draft) ? (
        <Notice
          title="DEFINE WORK SCOPE FIRST"
          note="A receiving business cannot be selected until the delegated production scope is clear."
        />
      ) : !partners.length ? (
        <Notice
          title="No Active B2B Business Colleague"
          note="Complete a B2B handshake with another registered T/B first. Manual C/C colleagues cannot receive Sublets unless an authoritative Active B2B relationship exists."
        />
      ) : (
        <>
          <Card padded={false} accessibilityRole="radiogroup">
            {partners.map((partner, index) => (
              <RadioRow
                key={partner.b2bRelationshipId}
                inset
                separator={index > 0}
                title={partner.businessName || 'Registered T/B'}
                note={[
                  partner.shopId || 'Registered T/B',
                  partner.ownerName && `Represented by ${partner.ownerName}`,
                ]
                  .filter(Boolean)
                  .join('\n')}
                leading={<Avatar name={partner.businessName} uri={partner.businessLogoUri} />}
                isChosen={partner === receiver}
                onPress={() => editDraft(workspace, { relationshipId: partner.b2bRelationshipId })}
              >
                <Text variant="overline" color="done">
                  B2B ACTIVE
                </Text>
              </RadioRow>
            ))}
          </Card>
          {receiver ? (
            <Notice
              title="RECEIVING T/B READY"
              color="done"
              note={[receiver.businessName, receiver.shopId].filter(Boolean).join(' · ')}
            />
          ) : (
            <Notice title="SELECT RECEIVING T/B" />
          )}
        </>
      )}
    </FormSection>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.small },
});
