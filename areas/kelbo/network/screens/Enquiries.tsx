/*
 * Lists the enquiries that were sent and those that were received, both from the desk state, with
 * a card for each. Opening a card passes the enquiry and its side to openEnquiryThread. The
 * received part also shows companies with waiting enquiries, which are counted in its heading
 * though they have no cards here. Partners is exported so that the open conversation names the two
 * sides in the same way.
 */
import type { KelboEnquiry } from '@/contract/kelbo/enquiries';
import { Button } from '@/ui/Button';
import { Text } from '@/ui/Text';
import { openDestination } from '../../workspace/desk';
import { None, PanelCard } from '../../workspace/screens/kit';
import { useCounter, useDesk, useDeskState } from '../../workspace/screens/useDesk';
import { openEnquiryThread } from '../enquiries';
import { useWaitingCompanies, Waiting } from './Waiting';

export function Enquiries() {
  const desk = useDesk();
  const { sent, received } = useDeskState((now) => now);
  const companies = useWaitingCompanies();
  // Each counter is tied to a section by name, the same name that the None element of that list
  // gets below. The two must be kept alike.
  const countSent = useCounter('Outgoing Enquiries');
  const countReceived = useCounter('Incoming Enquiries');
  // Starts from the received enquiries and adds what waits at the companies. With 3 received and
  // two companies with 2 and 1 waiting, the heading counts 6. The empty text depends on this sum,
  // so it stays away while a company has something waiting.
  const count = companies.reduce((sum, { waiting }) => sum + waiting, received.length);
  // Names the company once the desk has checked it; until then the heading speaks of the person's
  // businesses in general.
  const receiver = desk.isCompanyChecked ? desk.label : 'your businesses';
  return (
    <>
      <PanelCard>
        <Text variant="strong">Enquiries</Text>
        <Text variant="note" color="mutedText">
          Every request is tied to a business and its contact purpose. The receiving business
          controls internal routing.
        </Text>
        {desk.may('enquiry.submit') && (
          <Button
            compact
            kind="outlined"
            label="Contact a business"
            onPress={() => openDestination(desk, 'Discover', 'bn')}
          />
        )}
      </PanelCard>
      <Text variant="heading">{`Sent enquiries (${countSent(sent.length)})`}</Text>
      {sent.map((enquiry) => (
        <EnquiryCard
          key={enquiry.id}
          enquiry={enquiry}
          action="View conversation"
          onPress={() => openEnquiryThread(desk, enquiry, 'sent')}
        />
      ))}
      {sent.length === 0 && (
        <None section="Outgoing Enquiries" text="No sent enquiries are accessible." />
      )}
      <Text variant="heading">{`Received by ${receiver} (${countReceived(count)})`}</Text>
      <Waiting companies={companies} />
      {received.map((enquiry) => (
        <EnquiryCard
          key={enquiry.id}
          isReceived
          enquiry={enquiry}
          action={desk.acting ? 'Open case' : 'Open and reply'}
          onPress={() => openEnquiryThread(desk, enquiry, 'received')}
        />
      ))}
      {count === 0 && (
        <None section="Incoming Enquiries" text="No incoming enquiries are accessible." />
      )}
    </>
  );
}

/**
 * The side decides which party is named: a received enquiry shows its sender, the business
 * addressed and any handler, a sent one just the business. Comparing with an empty string gives
 * false, which React leaves out, whereas an empty string itself would be a text outside a Text
 * element.
 */
interface PartnersProps {
  enquiry: KelboEnquiry;
  /**
   * Left out means sent, so the cards for sent enquiries needn't pass it.
   */
  isReceived?: boolean;
}

/** Who has asked whom. */
export const Partners = ({ enquiry, isReceived }: PartnersProps) =>
  isReceived ? (
    <>
      {enquiry.sender_name !== '' && <Text variant="label">{`From ${enquiry.sender_name}`}</Text>}
      <Text variant="caption" color="mutedText">
        {`Business: ${enquiry.business_name || enquiry.to_business_id}`}
      </Text>
      {enquiry.assignee_name !== '' && (
        <Text variant="caption" color="mutedText">
          {`Handled by ${enquiry.assignee_name}`}
        </Text>
      )}
    </>
  ) : (
    enquiry.business_name !== '' && <Text variant="label">{`To ${enquiry.business_name}`}</Text>
  );

interface EnquiryCardProps {
  enquiry: KelboEnquiry;
  isReceived?: boolean;
  /**
   * The button's label. It is also put before the subject in the accessibility label, which tells
   * apart buttons that otherwise read the same.
   */
  action: string;
  onPress: () => void;
}

/**
 * Both lists share this card. A received enquiry gets a filled button and a sent one an outlined
 * button, so those that may need an answer stand out. The message is cut to four lines; the
 * conversation shows it in full.
 */
const EnquiryCard = ({ enquiry, isReceived, action, onPress }: EnquiryCardProps) => (
  <PanelCard>
    <Text variant="strong">{enquiry.subject || 'Enquiry'}</Text>
    <Partners enquiry={enquiry} isReceived={isReceived} />
    <Text variant="note" color="mutedText">{`Status: ${enquiry.status || 'Unknown'}`}</Text>
    <Text numberOfLines={4} color="softText">
      {enquiry.message}
    </Text>
    <Button
      compact
      kind={isReceived ? 'filled' : 'outlined'}
      label={action}
      accessibilityLabel={`${action}: ${enquiry.subject}`}
      onPress={onPress}
    />
  </PanelCard>
);
