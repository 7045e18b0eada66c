/*
 * Lists the agreements of the acting capacity and shows a selected one with its terms and the
 * steps open to it. The selected case is loaded into a record, and what is drawn depends on its
 * agreementId, which is empty until a draft exists, and on canCreate. Creating a draft goes
 * through the record's `change`, so the server's answer replaces the case on screen. The draft
 * sections report their own steps through `follow`, which reads the case again.
 */
import {
  type AgreementCase,
  agreementDetails,
  agreementList,
  createAgreement,
} from '@/contract/kelbo/agreements';
import { Button } from '@/ui/Button';
import { Text } from '@/ui/Text';
import { actInKelboCapacity } from '../../service/kelboService';
import { type DealSelection, select } from '../../workspace/desk';
import { Divider, PanelCard } from '../../workspace/screens/kit';
import { StepMessage } from '../../workspace/screens/StepMessage';
import { useDesk } from '../../workspace/screens/useDesk';
import { useFollowing } from '../../workspace/screens/useFollowing';
import type { DraftSectionProps } from '../draftSteps';
import { actingOf } from '../record';
import { DealLink } from './DealLink';
import { DealHead, DealList } from './DealList';
import { FinalizationSection } from './FinalizationSection';
import { ReviewSection } from './ReviewSection';
import { SigningSection } from './SigningSection';
import { Moment, TermsBlock } from './TermsBlock';
import { useRecord } from './useRecord';
import { WitnessInvitations } from './WitnessInvitations';

const failure = 'Agreement unavailable.';

/**
 * Used for the list and the summary. The keys are plain strings, so a status may be missing here;
 * the summary then shows it as it came.
 */
const statuses: Record<string, string> = {
  accepted: 'Accepted offer',
  draft: 'Draft',
  'under-review': 'Under review',
  'awaiting-signatures': 'Awaiting signatures',
  executed: 'Executed',
  cancelled: 'Cancelled',
  disputed: 'Disputed',
};

/**
 * The invitations appear in the personal capacity alone. A missing acting context merely hides
 * them here, whereas the selected agreement throws without one.
 */
export function Agreements() {
  const { acting } = useDesk();
  return (
    <>
      {acting?.capacity === 'personal' && <WitnessInvitations />}
      <DealList
        action={agreementList}
        kind="agreement"
        statusLabels={statuses}
        failure={failure}
        empty={{
          icon: 'document-text-outline',
          title: 'No accepted offers or agreements are available in this capacity.',
        }}
        refresh="Refresh agreements"
        open="Open agreement case"
      />
    </>
  );
}

/**
 * The key starts a new component, with its own record, when the case or the side changes. The same
 * case seen from the other side is another deal.
 */
export const SelectedAgreement = ({
  selection: { data },
}: {
  selection: { data: DealSelection };
}) => <Agreement key={`${data.caseId} ${data.side}`} deal={data} />;

function Agreement({ deal: { caseId, side } }: { deal: DealSelection }) {
  const desk = useDesk();
  const acting = actingOf(desk);
  const { record, value, message, isLoading, isBusy, isBlocked } = useRecord({
    load: () => actInKelboCapacity(acting, agreementDetails, { caseId, side }),
    failure,
  });
  // Following needs a loaded case and ends once it is executed. Other statuses, cancelled and
  // disputed among them, are still followed.
  useFollowing(record.follow, value !== null && value.status !== 'executed');
  // Sends the version and hash of the accepted offer on screen, so the request names exactly the
  // terms that were read. No request id goes along: `change` may send the step twice, and relies
  // on the server taking it once. On a refusal it reads the case again and puts the reason back,
  // so the null it returns can be ignored here.
  const create = ({ offerVersion, offerHash }: AgreementCase) =>
    record.change(() =>
      actInKelboCapacity(acting, createAgreement, { caseId, side, offerVersion, offerHash }),
    );
  // A reload keeps the old value while it runs, so the loading note is for the first read or after
  // a failed one. Creating a draft also sets isLoading, hence the test for isBusy on that button:
  // it shows its busy label then, and is disabled just for other reads. With canCreate and an
  // existing draft, the way back to bargaining is offered as well.
  return (
    <>
      <Button
        compact
        kind="outlined"
        label="Back to agreements"
        disabled={isBusy}
        onPress={() => select(desk, null)}
      />
      {isLoading && !value && (
        <Text variant="note" color="mutedText">
          Loading agreement…
        </Text>
      )}
      <StepMessage message={message} />
      {value && (
        <PanelCard>
          <Summary agreement={value} />
          {value.agreementId !== '' && (
            <Sections
              // A new version begins afresh: nothing of the old one may be confirmed.
              key={`${value.agreementId} ${value.agreementVersion}`}
              agreement={value}
              onChanged={record.follow}
            />
          )}
          {value.canCreate && value.agreementId !== '' && (
            <>
              <Text variant="note" color="softText">
                You can draft the same terms again, or bargain for others first.
              </Text>
              <DealLink to="bargain" deal={{ caseId, side }} disabled={isBlocked} />
            </>
          )}
          {value.canCreate && (
            <Button
              label="Create agreement draft"
              busyLabel="Creating draft…"
              busy={isBusy}
              disabled={isLoading && !isBusy}
              onPress={() => void create(value)}
            />
          )}
        </PanelCard>
      )}
      <Button
        compact
        kind="outlined"
        label="Reload agreement"
        disabled={isBlocked}
        onPress={() => void record.load()}
      />
    </>
  );
}

/**
 * Status 'draft' with version 2 reads "Draft · Version 2". With an empty agreementId there is no
 * draft to name, so the status and version give way to the line about the accepted offer, and the
 * ID is left out.
 */
function Summary({ agreement }: { agreement: AgreementCase }) {
  const { status, agreementId, agreementVersion, offerVersion, quoteVersion } = agreement;
  const label = statuses[status] ?? status;
  return (
    <>
      <DealHead {...agreement} />
      <Text variant="strong">
        {agreementId
          ? `${label} · Version ${agreementVersion}`
          : 'Accepted offer ready for drafting'}
      </Text>
      {agreementId !== '' && (
        <Text variant="caption" color="mutedText">{`Agreement ID ${agreementId}`}</Text>
      )}
      <Text variant="note" color="mutedText">
        {`Hesker offer ${offerVersion} · Quotation version ${quoteVersion}`}
      </Text>
      <Moment words="Accepted" moment={agreement.acceptedAt} />
      <Divider />
      <Text variant="strong">Accepted commercial terms</Text>
      <TermsBlock terms={agreement.terms} total="Agreed total" />
    </>
  );
}

/** What has to happen to a draft. */
const Sections = (props: DraftSectionProps) => (
  <>
    <ReviewSection {...props} />
    <SigningSection {...props} />
    <FinalizationSection {...props} />
  </>
);
