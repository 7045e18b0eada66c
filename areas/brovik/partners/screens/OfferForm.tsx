import { StyleSheet, View } from 'react-native';

import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { Chip } from '@/ui/Chip';
import { ChipChoices, Choices } from '@/ui/forms/Choices';
import { DateField } from '@/ui/forms/DateField';
import { MoneyField } from '@/ui/forms/MoneyField';
import { Facts } from '@/ui/records/Facts';
import { RecordHeader } from '@/ui/records/RecordHeader';
import { SectionLabel } from '@/ui/SectionLabel';
import { SwitchRow } from '@/ui/SwitchRow';
import { Text } from '@/ui/Text';
import { TextField } from '@/ui/TextField';
import { spacing } from '@/ui/theme';
import { linkedBusinesses } from '../../clients/book/colleagues';
import { formatMoney } from '../../money/amounts';
import { titleOf } from '../../orders/orderFacts';
import type { BrovikOrder } from '../../records/work/orders';
import type { BrovikSublet } from '../../records/work/sublets';
import { useSlice, useWorkspace } from '../../workspace/screens/useWorkspace';
import { WorkspacePage } from '../../workspace/screens/WorkspacePage';
import {
  areTermsComplete,
  editDraft,
  sendSubletOffer,
  sharedOf,
  toggleSubletStage,
} from '../offers';
import {
  emptyDraft,
  findScopeConflicts,
  isActive,
  SUBLET_STAGE_OPTIONS,
  scopeText,
} from '../scopes';
import { subletDesk } from '../subletDesk';
import { sublets } from '../sublets';
import { StatusText } from './SubletDetails';
import { useSubletTask } from './useSubletTask';

/** Partners take none of these from each other, and Orvanta none from them. */
const charges = ['Vantic', 'FGC', 'Orvanta Sublet Fee', 'Automatic VAT'];

function receiverHint(scope: string, partners: number): string {
  if (!scope) {
    return 'A receiving business cannot be selected until the delegated production scope is clear.';
  }
  return partners
    ? 'Only registered T/B businesses with an Active B2B handshake can receive this Sublet.'
    : 'Complete a B2B handshake with another registered T/B first. Manual C/C colleagues cannot receive Sublets unless an authoritative Active B2B relationship exists.';
}

/** Offers a part of an order, or all of it, to a partner. */
export function OfferForm({ order }: { order: BrovikOrder }) {
  const workspace = useWorkspace();
  const draft = useSlice(subletDesk, (now) => now.draft);
  const all = useSlice(sublets, (now) => now.sublets);
  const partners = useSlice(linkedBusinesses, (now) => now.businessColleagues);
  const send = useSubletTask('Sublet Offer Failed', 'Unable to send Sublet offer.');
  const conflicts = findScopeConflicts(draft, order.id, all);
  const active = all.filter((each) => each.parentOrderId === order.id && isActive(each));
  const scope = scopeText(draft);
  const receiver = partners.find((each) => each.b2bRelationshipId === draft.relationshipId);
  const shared = sharedOf(order);
  const edit = (edits: Partial<typeof draft>) => editDraft(workspace, edits);
  return (
    <View style={styles.fill}>
      <RecordHeader
        title={titleOf(order)}
        note={order.serialNo}
        onBack={() => subletDesk.change(workspace, { parentOrderId: '', draft: emptyDraft })}
      />
      <WorkspacePage>
        <StatusText />
        <View>
          <Text variant="heading">Work Scope</Text>
          <Text variant="note" color="mutedText">
            Choose the entire production job or only the exact production stages being delegated.
          </Text>
        </View>
        <Choices
          choices={[
            { value: 'whole', label: 'Entire Production Job' },
            { value: 'parts', label: 'Specific Production Scope' },
          ]}
          chosen={draft.scopeMode}
          onChoose={(scopeMode) =>
            edit(
              scopeMode === 'whole'
                ? { scopeMode, scopeItems: [], customScope: '' }
                : { scopeMode },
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
              label="Other defined work"
              placeholder="e.g. Button work, lining, applique..."
              value={draft.customScope}
              onChangeText={(customScope) => edit({ customScope })}
            />
          </>
        )}
        <ScopeState scope={scope} conflicts={conflicts} others={active.length} />
        <View>
          <Text variant="heading">Receiving T/B</Text>
          <Text variant="note" color="mutedText">
            {receiverHint(scope, partners.length)}
          </Text>
        </View>
        {scope !== '' && partners.length > 0 && (
          <Choices
            choices={partners.map((partner) => ({
              value: partner.b2bRelationshipId,
              label: partner.businessName || 'Registered T/B',
              note: [partner.shopId, partner.ownerName && `Represented by ${partner.ownerName}`]
                .filter(Boolean)
                .join(' · '),
            }))}
            chosen={draft.relationshipId}
            onChoose={(relationshipId) => edit({ relationshipId })}
          />
        )}
        {receiver && (
          <>
            <View>
              <Text variant="heading">Create Sublet Offer</Text>
              <Text variant="note" color="mutedText">
                Sublet attracts no Orvanta fee. The client Order financials remain separate and are
                not copied into or changed by this Sublet.
              </Text>
            </View>
            <MoneyField
              label="Proposed Sublet amount"
              value={draft.amount}
              onChangeText={(amount) => edit({ amount })}
            />
            <Card>
              <Facts
                tight
                facts={charges.map((label) => ({ label, value: formatMoney(0) }))}
                total={{
                  label: 'Tailor-to-Tailor Offer Total',
                  value: formatMoney(Number(draft.amount.replace(/,/g, '')) || 0),
                }}
              />
            </Card>
            <DateField
              label="Completion date"
              value={draft.completionDate}
              onChange={(completionDate) => edit({ completionDate })}
            />
            <ChipChoices
              caption="Material responsibility"
              choices={[
                { value: 'originating', label: 'Originating T/B' },
                { value: 'receiving', label: 'Receiving T/B' },
                { value: 'shared', label: 'Shared' },
              ]}
              chosen={draft.materialResponsibility}
              onChoose={(materialResponsibility) => edit({ materialResponsibility })}
            />
            <TextField
              label="Handover method"
              placeholder="e.g. Physical handover at shop"
              value={draft.handoverMethod}
              onChangeText={(handoverMethod) => edit({ handoverMethod })}
            />
            <TextField
              label="Return method"
              placeholder="e.g. Return to originating shop"
              value={draft.returnMethod}
              onChangeText={(returnMethod) => edit({ returnMethod })}
            />
            <SectionLabel>Production information</SectionLabel>
            <Card padded={false}>
              <SwitchRow
                inset
                title="Relevant measurements"
                note={`${shared.measurements.length} measurement record(s) available`}
                value={draft.includesMeasurements}
                onChange={(includesMeasurements) => edit({ includesMeasurements })}
              />
              <SwitchRow
                inset
                separator
                title="Style references"
                note={`${shared.styles.length} reference(s) available`}
                value={draft.includesStyles}
                onChange={(includesStyles) => edit({ includesStyles })}
              />
            </Card>
            <TextField
              multiline
              label="Notes"
              placeholder="How to make, finish and handle it"
              value={draft.notes}
              onChangeText={(notes) => edit({ notes })}
            />
            {!areTermsComplete(draft) && (
              <Text variant="note" color="softText">
                Required: proposed amount, completion date, handover method and return method.
              </Text>
            )}
            <Button
              label="Send Sublet Offer"
              busy={send.isBusy}
              disabled={conflicts.length > 0 || !areTermsComplete(draft)}
              onPress={() => void send.run(() => sendSubletOffer(workspace))}
            />
          </>
        )}
      </WorkspacePage>
    </View>
  );
}

interface ScopeStateProps {
  scope: string;
  /** Sublets that have a part of it already. */
  conflicts: readonly BrovikSublet[];
  /** How many sublets of the order are active. */
  others: number;
}

function ScopeState({ scope, conflicts, others }: ScopeStateProps) {
  if (conflicts.length) {
    return (
      <Card>
        <Text variant="strong" color="dangerText">
          SCOPE ALREADY ACTIVE
        </Text>
        <Text variant="note">
          {`Conflicts with ${conflicts.map(({ id }) => id).join(', ')}. Multiple child Sublets are allowed only when their active production scopes do not overlap.`}
        </Text>
      </Card>
    );
  }
  return (
    <Card>
      <Text variant="strong">{scope ? 'SCOPE READY' : 'SCOPE REQUIRED'}</Text>
      {scope !== '' && <Text variant="note">{scope}</Text>}
      {scope !== '' && others > 0 && (
        <Text variant="note" color="softText">
          {`${others} other active child Sublet${others === 1 ? '' : 's'} exist on this Order. This scope is independent and can proceed.`}
        </Text>
      )}
    </Card>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.small },
});
