/*
 * Runs a long story of SQL statements against the test server's database and checks that the three
 * people in it get exactly the pushes written beside each statement. The statements share one
 * connection and build on the rows left by those before them, while the pushes are read back per
 * person and compared as one sorted list at the end. The same list of lines then shows whether
 * each event that the database lists has come up in the story. A second test sends one very long
 * office message and measures the push that comes of it.
 */
import { withClient } from '../../hosted/databases';
import { pushesTo, runDevAction, signUpPerson } from '../../testing/server';
import { untilSo } from '../../testing/waiting';

/**
 * Words for the title of a push, keyed by the status that is written to cofra_payout_requests. The
 * wording doesn't follow from the key, as settled shows, which reads as Paid. A status without an
 * entry here would put “undefined” into the expected line, and no push would match it.
 */
const titles: Record<string, string> = {
  approved: 'Approved',
  held: 'On Hold',
  rejected: 'Rejected',
  settled: 'Paid',
};

/**
 * Makes one step per status, in the form that events takes: the statement, then the line that Ada
 * must read. For 'Early Share' and held it expects “Ada: Early Share On Hold · Your early share of
 * ₦700 is on hold. Wait.”, where the title is put together here and the sentence comes from the
 * caller. The update has no where clause, so it relies on a single payout request in the table;
 * with a second one, each step would change both.
 */
function decisionsOn(subject: string, words: Record<string, string>): [string, string][] {
  // Entries come out in the order in which the caller wrote them, and that is the order of the
  // updates. The note is merged into metadata with ||, which leaves other keys alone: the
  // releaseId set before the second series is still there at each of its steps. Every step writes
  // the note, yet only the lines for held and rejected repeat it, so the lines for approved and
  // settled also show that it is left out there.
  return Object.entries(words).map(([status, text]) => [
    `update cofra_payout_requests
     set status = '${status}', metadata = metadata || '{"reviewNote": "Wait"}'`,
    `Ada: ${subject} ${titles[status]} · ${text}`,
  ]);
}

/** What happens to the records, and who reads what of it. Ada is a client of Folake's business. */
const events: readonly [sql: string, ...told: string[]][] = [
  [
    `insert into brovik_business_profiles (id, owner_uid, stable_shop_id, business_name)
     values ('P1', :folake, 'SHOP-1', 'Folake Couture')`,
  ],
  [
    `insert into brovik_business_handshakes (id, business_uid, client_uid, status)
     values ('H1', :folake, :ada, 'pending_business_acceptance')`,
    'Folake: New Handshake Request · Ada sent you a handshake request.',
  ],
  [
    `update brovik_business_handshakes set status = 'declined'`,
    'Ada: Handshake Declined · Folake Couture declined your handshake.',
  ],
  [
    `update brovik_business_handshakes set status = 'accepted'`,
    'Ada: Handshake Accepted · Folake Couture accepted your handshake.',
  ],
  [
    `insert into brovik_business_handshakes (id, business_uid, client_uid, status, type, card_id)
     values ('H2', :folake, :ada, 'delivered', 'business_card', 'C1')`,
    'Ada: New Business Card · Folake Couture sent you a Business Card.',
  ],
  [
    `update brovik_business_handshakes set status = 'accepted' where id = 'H2'`,
    'Folake: Business Card Saved · Ada saved your Business Card.',
  ],

  // What Ada asks for
  [
    `insert into brovik_job_requests (id, sender_uid, receiver_uid, garment_type)
     values ('R1', :ada, :folake, 'Agbada'), ('R2', :ada, :folake, 'Kaftan')`,
    'Folake: New Incoming Job · Ada sent a request: Agbada.',
    'Folake: New Incoming Job · Ada sent a request: Kaftan.',
  ],
  [
    `select hide_request('R2', :folake)`,
    'Ada: Job Request Deleted · Folake Couture has deleted your request for Kaftan, and won’t answer it any more.',
  ],
  [
    `update brovik_job_requests set negotiation_status = 'tailor_proposed', proposal_version = 1
     where id = 'R1'`,
    'Ada: Tailor Sent Job Terms · Folake Couture sent pricing and withdrawal terms for your approval.',
  ],
  [
    `update brovik_job_requests set negotiation_status = 'client_countered', proposal_version = 2
     where id = 'R1'`,
    'Folake: Counter Offer · Ada sent a counter offer.',
  ],
  [
    `update brovik_job_requests set negotiation_status = 'client_approved' where id = 'R1'`,
    'Folake: Terms Approved · Ada approved your terms.',
  ],
  [
    `update brovik_job_requests set negotiation_status = 'tailor_accepted' where id = 'R1'`,
    'Ada: Terms Accepted — Order Preparation · Folake Couture accepted the approved terms. Your order is now being prepared.',
  ],
  [
    `update brovik_job_requests set workflow_stage = 'rejected' where id = 'R1'`,
    'Ada: Job Request Declined · Folake Couture declined your job request.',
  ],

  // Ada's orders
  [
    `insert into brovik_orders (id, serial_no, business_uid, client_uid, garment_type, status)
     select 'O' || number, 'BM-' || number, :folake, :ada, 'Agbada', 'pending'
     from generate_series(1, 5) number`,
  ],
  [`update brovik_invoices set serial_no = 'PI-1' where id = 'PI-O1'`],
  [
    `update brovik_invoices set delivery_status = 'sent', client_visible = true where id = 'PI-O1'`,
    'Ada: New Proforma Invoice · Folake Couture sent you Proforma Invoice PI-1: ₦0.',
  ],
  [
    `update brovik_orders set status = 'ready' where id = 'O1'`,
    'Ada: Order Ready · Your Agbada is ready at Folake Couture.',
  ],
  [
    `update brovik_orders set status = 'finishing' where id = 'O1'`,
    'Ada: Not Ready Yet · Folake Couture still works on your Agbada.',
  ],
  [
    `update brovik_orders set handover_status = 'dispatched' where id = 'O1'`,
    'Ada: Order On Its Way · Folake Couture has sent your Agbada.',
  ],
  [
    `update brovik_orders set handover_status = 'pickup_handover' where id = 'O2'`,
    'Ada: Order Handed Over · Folake Couture has handed your Agbada over.',
  ],
  [`update brovik_orders set payload = '{"cofraPayments": [{}]}' where id in ('O3', 'O4')`],
  [
    `update brovik_orders
     set handover_status = case id when 'O3' then 'dispatched' else 'handed_over' end
     where id in ('O3', 'O4')`,
    'Ada: Order On Its Way · Folake Couture has sent your Agbada. Once you have it, “Confirm Receipt” lets the tailor have the money.',
    'Ada: Order Handed Over · Folake Couture has handed your Agbada over. “Confirm Receipt” lets the tailor have the money.',
  ],
  [
    `update brovik_orders set status = 'cancelled' where id = 'O1'`,
    'Ada: Order Cancelled · Folake Couture has cancelled your Agbada.',
  ],
  [
    `update brovik_orders set status = 'in_progress' where id = 'O1'`,
    'Ada: Order Reopened · Folake Couture has taken up your Agbada again.',
  ],
  [
    `delete from brovik_orders where id = 'O2'`,
    'Ada: Order Deleted · Folake Couture has deleted your order: Agbada.',
  ],
  [
    `insert into brovik_job_ratings (order_id, business_uid, client_uid, overall_rating, attribution_mode)
     values ('O3', :folake, :ada, 4, 'verified_client')`,
    'Folake: New Verified Customer Rating · A completed job received 4/5 stars.',
  ],
  [
    `select tell(plan, facts_of(job) || '{"date": "Friday"}') from brovik_orders job,
       unnest('{pickup_scheduled, delivery_requested, ready_for_pickup, out_for_delivery}'::text[]) plan
     where id = 'O1'`,
    'Ada: Pickup Scheduled · BM-1 pickup has been scheduled for Friday.',
    'Ada: Delivery Requested · BM-1 is going to be delivered to you.',
    'Ada: Ready For Pickup · BM-1 can be picked up.',
    'Ada: Out For Delivery · BM-1 is on its way to you.',
  ],

  // The market
  [
    `insert into brovik_job_requests (id, sender_uid, receiver_uid, payload) values (
       'R3', :ada, :folake,
       '{"requestKind": "market_purchase", "marketListingSnapshot": {"title": "Adire Gown"}}'
     )`,
    'Folake: New Market Purchase Interest · Ada is interested in Adire Gown.',
  ],
  [
    `update brovik_job_requests set negotiation_status = 'tailor_proposed', proposal_version = 1
     where id = 'R3'`,
    'Ada: Market Bargain Updated · Folake Couture sent a ready-to-wear price and delivery proposal for your approval.',
  ],
  [
    `update brovik_job_requests set negotiation_status = 'client_countered', proposal_version = 2
     where id = 'R3'`,
    'Folake: Counter Offer · Ada sent a counter offer for Adire Gown.',
  ],
  [
    `update brovik_job_requests set negotiation_status = 'client_approved' where id = 'R3'`,
    'Folake: Terms Approved · Ada approved your terms for Adire Gown.',
  ],
  [
    `update brovik_job_requests set negotiation_status = 'tailor_accepted' where id = 'R3'`,
    'Ada: Purchase Accepted · Folake Couture sells you Adire Gown. You get the invoice next.',
  ],
  [
    `update brovik_job_requests set workflow_stage = 'rejected' where id = 'R3'`,
    'Ada: Purchase Declined · Folake Couture doesn’t sell you Adire Gown.',
  ],
  [
    `insert into brovik_market_agreements (id, request_id, listing_id, seller_uid, buyer_uid, listing_snapshot)
     values ('MAG-1', 'R3', 'L1', :folake, :ada, '{"title": "Adire Gown"}')`,
  ],
  [
    `insert into brovik_market_listings (id, seller_uid, title, quantity)
     values ('L1', :folake, 'Adire Gown', 1)`,
  ],
  [
    `update brovik_market_listings set quantity = 0`,
    'Ada: Garment Sold Out · Folake Couture has no more of Adire Gown. You haven’t paid for it.',
  ],
  [
    `update brovik_market_listings set quantity = 1`,
    'Ada: Garment Available Again · Folake Couture has Adire Gown again.',
  ],
  [
    `update brovik_market_agreements set fulfilment_status = 'packaged'`,
    'Ada: Market Purchase · Adire Gown is packaged now.',
  ],
  [
    `update brovik_market_agreements set fulfilment_status = 'in_transit'`,
    'Ada: Market Purchase · Adire Gown is on its way to you. Once you have it, “Confirm Receipt” lets Folake Couture have the money.',
  ],
  [
    `update brovik_market_agreements set fulfilment_status = 'delivered'`,
    'Folake: Market Purchase · Ada has received Adire Gown.',
  ],
  [
    `update brovik_market_agreements set fulfilment_status = 'packaged', delivery_method = 'pickup'`,
    'Ada: Market Purchase · Adire Gown is packaged. You can pick it up at Folake Couture.',
  ],
  [
    `update brovik_market_agreements set fulfilment_status = 'in_transit'`,
    'Ada: Market Purchase · Folake Couture has handed Adire Gown over. “Confirm Receipt” lets the tailor have the money.',
  ],
  // The seller has put the request out of sight, which isn't told once more.
  [
    `update brovik_job_requests set workflow_stage = 'negotiating', negotiation_status = 'tailor_accepted',
       hidden_from = array[receiver_uid] where id = 'R3'`,
  ],
  [
    `select cancel_sale(job) from (
       select (jsonb_populate_record(null::brovik_orders, jsonb_build_object(
         'business_uid', :folake, 'job_request_id', 'R3', 'payload', '{"marketAgreementId": "MAG-1"}'::jsonb
       ))).*
     ) job`,
    'Ada: Market Sale Cancelled · Folake Couture has cancelled the sale of Adire Gown. You haven’t paid for it.',
  ],
  // Its money went back, which is told as such.
  [
    `insert into brovik_orders (id, business_uid, client_uid, status, payload)
     values ('O6', :folake, :ada, 'pending', '{"marketAgreementId": "MAG-6"}')`,
  ],
  [`update brovik_orders set status = 'cancelled' where id = 'O6'`],
  [`delete from brovik_orders where id = 'O6'`],

  // Money
  [
    `insert into cofra_receivables (
       id, cofra_reference, invoice_id, client_uid, tailor_uid, proforma_no, order_id, balance
     ) values (
       '00000000-0000-4000-8000-000000000001', 'VURE-1', 'PI-O1', :ada, :folake, 'PI-1', 'O1', 100
     )`,
  ],
  [
    `insert into brovik_cofra_payments (id, tailor_uid, amount, receivable_id)
     values ('PAY-1', :folake, 89385, '00000000-0000-4000-8000-000000000001')`,
    'Folake: Cofra Payment Received · Payment of ₦89,385 received for PI-1.',
  ],
  [
    `insert into cofra_brovik_releases (
       receivable_id, cofra_reference, tailor_uid, total_tailor_amount, initial_access_amount
     ) values ('00000000-0000-4000-8000-000000000001', 'VURE-1', :folake, 83000, 60500)`,
  ],
  [
    `select lower_release(release, 20000, 0, false) from cofra_brovik_releases release`,
    'Folake: Early Share Lowered · Money of VURE-1 went back to the client. Of the rest, you may have ₦45,921.69 before the receipt.',
  ],
  [
    `update cofra_brovik_releases set approved_wallet_amount = 83000`,
    'Folake: Money In Your Wallet · ₦83,000 for Agbada, Ada, is in your Cofra wallet now.',
  ],
  [
    `update cofra_receivables set refunded_amount = 500, refund_count = 1`,
    'Ada: Your Money Is Back · ₦500 from Folake Couture for Agbada is in your Cofra wallet.',
    'Folake: Payment Given Back · ₦500 that Ada had paid for Agbada went back to them.',
  ],
  [`insert into cofra_wallets (user_id) values (:folake), (:ada) on conflict do nothing`],
  [`insert into cofra_payout_requests (uid, amount) values (:ada, 700)`],
  ...decisionsOn('Withdrawal', {
    approved: 'Your withdrawal of ₦700 is approved, and on its way to the bank.',
    held: 'Your withdrawal of ₦700 is on hold. Wait.',
    rejected: 'Your withdrawal of ₦700 was rejected. Wait. The money is back in your wallet.',
    settled: 'Your withdrawal of ₦700 was sent to your bank.',
  }),
  [`update cofra_payout_requests set metadata = '{"releaseId": "any"}', status = 'pending'`],
  ...decisionsOn('Early Share', {
    approved: 'Your early share of ₦700 is approved, and on its way to your Cofra wallet.',
    held: 'Your early share of ₦700 is on hold. Wait.',
    rejected: 'Your early share of ₦700 was rejected. Wait.',
  }),
  [`insert into wallet_verification_profiles (id, "latestBankName") values (:ada, 'Zuma Bank')`],
  [
    `update wallet_verification_profiles set "commandCenterStatus" = 'approved', updated_at = '2020-01-01'`,
    'Ada: Bank Account Approved · Orvanta has approved your account at Zuma Bank.',
  ],
  [
    `update wallet_verification_profiles
     set "commandCenterStatus" = 'rejected', "rejectionReason" = 'Closed', updated_at = '2020-01-02'`,
    'Ada: Withdrawals Wait · Orvanta has not accepted your account at Zuma Bank. Closed.',
  ],
  [
    `update wallet_verification_profiles
     set "commandCenterStatus" = 'held', "holdReason" = 'Wait', updated_at = '2020-01-03'`,
    'Ada: Withdrawals Wait · Orvanta is checking who owns your wallet. Wait.',
  ],

  // Partners and cases
  [
    `insert into brovik_sublet_notifications (notification_type, title, message, recipient_business_uid)
     values ('sublet_offer_offered', 'New Sublet offer', 'Arewa offers you work: ₦5,000.', :folake)`,
    'Folake: New Sublet offer · Arewa offers you work: ₦5,000.',
  ],
  [
    `insert into brovik_action_events (event_type, title, message, recipient_uid)
     values ('brovik_case_opened', 'A problem was reported', 'Read TVR-1 and answer in it.', :folake)`,
    'Folake: A problem was reported · Read TVR-1 and answer in it.',
  ],

  // Kelbo: Ada buys from Folake's business, and Wale is the witness.
  [
    `insert into kelbo_businesses (id, owner_user_id, legal_name, decision)
     values ('00000000-0000-4000-8000-000000000002', :folake, 'Folake Ltd', 'approved')`,
  ],
  [
    `insert into kelbo_enquiries (id, sender, from_user_id, to_business_id, purpose, subject, message)
     select id, 'personal:' || :ada, :ada, '00000000-0000-4000-8000-000000000002', 'general', 'Gowns', 'Hi'
     from unnest(array[
       '00000000-0000-4000-8000-000000000003', '00000000-0000-4000-8000-000000000004'
     ]::uuid[]) id`,
    'Folake: New Enquiry · Ada has written to Folake Ltd.',
    'Folake: New Enquiry · Ada has written to Folake Ltd.',
  ],
  [
    `update kelbo_enquiries set assignee_id = :wale where id::text like '%3'`,
    'Wale: An Enquiry for You · You answer the enquiry of Ada to Folake Ltd.',
  ],
  [
    `insert into kelbo_responses (enquiry_id, user_id, message)
     values ('00000000-0000-4000-8000-000000000003', :folake, 'Yes')`,
    'Ada: Enquiry Answered · Folake Ltd has answered.',
  ],
  [
    `insert into kelbo_quotations (enquiry_id, version, terms)
     select id, 1, jsonb_build_object('expiresAt', now() + interval '1 day') from kelbo_enquiries`,
    'Ada: New Quotation · Folake Ltd has sent a quotation.',
    'Ada: New Quotation · Folake Ltd has sent a quotation.',
  ],
  [
    `update kelbo_quotations set status = 'accepted' where enquiry_id::text like '%3'`,
    'Folake: Quotation Accepted · Ada has accepted your quotation.',
  ],
  [
    `update kelbo_quotations set status = 'declined' where enquiry_id::text like '%4'`,
    'Folake: Quotation Declined · Ada has declined your quotation.',
  ],
  [`update kelbo_quotations set status = 'issued' where enquiry_id::text like '%4'`],
  [
    `insert into kelbo_offers (enquiry_id, version, side, status, quote_version, terms, expires_at)
     select '00000000-0000-4000-8000-000000000003', version, side, status, 1, '{}', now()
     from (values (1, 'buyer', 'offered'), (2, 'provider', 'countered')) offer (version, side, status)`,
    'Folake: New Offer · Ada has made an offer.',
    'Ada: New Offer · Folake Ltd has made a counteroffer.',
  ],
  [
    `update kelbo_offers set status = 'rejected' where version = 1`,
    'Ada: Offer Declined · Folake Ltd has declined your offer.',
  ],
  [
    `update kelbo_offers set status = 'withdrawn' where version = 1`,
    'Folake: Offer Withdrawn · Ada has taken their offer back.',
  ],
  [
    `update kelbo_offers set status = 'accepted' where version = 2`,
    'Folake: Offer Accepted · Ada has accepted your offer. The contract comes next.',
  ],
  [
    `with contract as (
       insert into kelbo_agreements (id, version, enquiry_id, offer_version, content_hash)
       values (gen_random_uuid(), 1, '00000000-0000-4000-8000-000000000003', 2, '') returning id
     )
     select id from contract`,
  ],
  [
    `insert into kelbo_agreement_sides (agreement_id, agreement_version, side)
     select id, 1, side from kelbo_agreements, unnest('{buyer, provider}'::text[]) side`,
  ],
  ...(
    [
      ['held', 'On Hold', 'needs more time for'],
      ['rejected', 'Declined', 'has declined'],
    ] as const
  ).map(([status, title, words]): [string, ...string[]] => [
    `update kelbo_agreements set review_status = '${status}', decision_reason = 'No date'`,
    `Ada: Contract ${title} · Orvanta ${words} your contract with Folake Ltd. No date.`,
    `Folake: Contract ${title} · Orvanta ${words} your contract with Ada. No date.`,
  ]),
  [
    `update kelbo_agreements set review_status = 'approved'`,
    'Ada: Contract Reviewed · Orvanta has approved your contract with Folake Ltd. You can go on with it.',
    'Folake: Contract Reviewed · Orvanta has approved your contract with Ada. You can go on with it.',
  ],
  [
    `update kelbo_agreement_sides set signed_at = now() where side = 'provider'`,
    'Ada: Contract to Sign · Folake Ltd has signed the contract, which now waits for your signature.',
  ],
  [`update kelbo_agreement_sides set witness_id = :wale where side = 'buyer'`],
  [
    `update kelbo_agreement_sides set witness_id = :wale where side = 'provider'`,
    'Wale: Contract to Witness · Ada and Folake Ltd want you as the witness of their contract.',
  ],
  [
    `update kelbo_agreements set witnessed_at = now(), witness_name = 'Wale'`,
    'Ada: Contract Witnessed · Wale has witnessed your contract with Folake Ltd. It can be finalised now.',
    'Folake: Contract Witnessed · Wale has witnessed your contract with Ada. It can be finalised now.',
  ],

  // People
  [
    `insert into ov_contact_requests (from_uid, to_uid) values (:ada, :wale)`,
    'Wale: Contact request · Ada wants to add you as a contact.',
  ],
  [
    `update ov_contact_requests set status = 'accepted'`,
    'Ada: Contact request accepted · Wale is your contact now.',
  ],
  [`insert into ov_conversations (conversation_key, type) values ('any', 'group')`],
  [
    `insert into ov_group_invitations (conversation_id, invited_user_id, inviter_user_id, expires_at)
     select id, :ada, :wale, now() + interval '1 day' from ov_conversations`,
    'Ada: Group invitation · You have been invited to join a group.',
  ],
  [
    `insert into bcg_card_requests (requester_id, recipient_id) values (:ada, :wale)`,
    'Wale: Business Card Request · Ada asks for your business card.',
  ],
  [
    `insert into bcg_cards (id, owner_id, design)
     values ('00000000-0000-4000-8000-000000000005', :wale, '{}')`,
  ],
  [
    `insert into bcg_card_grants (card_id, grantee_id)
     values ('00000000-0000-4000-8000-000000000005', :ada)`,
    'Ada: Business Card Received · Wale has given you a business card.',
  ],
  [
    `insert into ov_biography_claims
       (id, user_id, category, claim_type, statement, structured_data, content_key)
     values ('00000000-0000-4000-8000-000000000006', :ada, 'skill', 'skill', 'Sews', '{}', 'sews')`,
  ],
  [
    `insert into ov_biography_invitations (claim_id, verifier_id, relationship_context)
     values ('00000000-0000-4000-8000-000000000006', :wale, 'friend')`,
    'Wale: Professional Attestation · Ada has invited you to confirm part of their professional story.',
  ],
  [
    `insert into official_messages (user_id, title, body) values (:ada, 'From Orvanta', 'Closed today.')`,
    'Ada: From Orvanta · Closed today.',
  ],
  [
    `select end_relationship(:ada, :wale, 'disconnected')`,
    'Wale: Orvanta · Ada has disconnected from you.',
  ],
  [
    `insert into ov_contact_requests (from_uid, to_uid, request_type)
     values (:ada, :wale, 'resync_request')`,
    'Wale: Contact request · Ada wants to reconnect with you on Orvanta.',
  ],
  [
    `insert into ov_relationship_events (user_id, actor_user_id, relationship_id, payload)
     select :wale, :ada, id, '{"relationshipState": "terminated"}' from ov_relationships`,
    'Wale: Orvanta · Ada has ended the relationship with you.',
  ],

  // Who leaves
  [
    `update brovik_orders
     set status = case id when 'O1' then status when 'O5' then status else 'delivered' end,
       -- Nobody has noted the cash for what has arrived.
       total_amount = case id when 'O3' then 500 else total_amount end,
       client_uid = case id when 'O5' then :wale else client_uid end`,
  ],
  [
    `insert into brovik_market_agreements (id, request_id, listing_id, seller_uid, buyer_uid)
     values ('MAG-7', 'R7', 'L1', :folake, :ada)`,
  ],
  [
    `insert into brovik_orders (id, serial_no, business_uid, client_uid, status, payload)
     values ('O7', 'BM-7', :folake, :ada, 'pending', '{"marketAgreementId": "MAG-7"}')`,
  ],
  [
    `delete from ov_users where id = :ada`,
    'Folake: Account Closed · Ada has deleted their account. Their order BM-1 stays with you.',
    'Folake: Account Closed · Ada has deleted their account. Their order BM-7 is cancelled.',
    'Folake: Account Closed · Ada has left Orvanta. “Gowns” can’t be signed any more.',
    'Folake: Account Closed · Ada has left Orvanta. “Gowns” can’t be agreed on any more.',
  ],
  [
    `insert into brovik_job_requests (id, sender_uid, receiver_uid, workflow_stage)
     values ('R8', :wale, :folake, 'technical_confirmed')`,
    'Folake: New Incoming Job · Wale sent a request: a garment.',
  ],
  [
    `delete from ov_users where id = :folake`,
    'Wale: Account Closed · Folake Couture has closed. Your order BM-5 is cancelled.',
    'Wale: Job Request Declined · Folake Couture declined your job request.',
  ],
];

// One long test rather than one per event, because a step finds its rows as the earlier steps left
// them. The pushes must equal the expected lines, so a push for a step that lists none, such as
// the cancelling of O6, counts as a failure just like one that doesn't come.
test('each event is told once, to whom it concerns, in its own words', async () => {
  // The three sign up side by side, since none of them needs another to exist. Wale has to be
  // there from the start as well, although the first step that names him comes late: all
  // placeholders are filled from this one list.
  const people = await Promise.all(['Folake', 'Ada', 'Wale'].map(openReader));
  // Puts the ids of the three into a statement as quoted text: “values ('H1', :folake, :ada, …)”
  // gets two quoted ids. An untyped literal takes the type of the column it goes to, so the same
  // placeholder fits a text and a uuid column. The replacing knows nothing of word ends: with a
  // fourth person called Adam, “:adam” would be hit by the replacement for “:ada” first. Names
  // such as 'Folake Couture' stay as they are, because only the lower-case form after a colon
  // counts.
  const named = (sql: string) =>
    people.reduce(
      (text, { id, name }) => text.replaceAll(`:${name.toLowerCase()}`, `'${id}'`),
      sql,
    );
  // The statements go straight to the database and not through the API, so the test covers what
  // the database tells by itself when its rows change. What the callback returns becomes known,
  // which is why the list of events is fetched in here, while the connection is at hand.
  const known = await withClient(process.env.TEST_SERVER_DATABASE ?? '', async (database) => {
    // The order of the steps matters. Many updates have no where clause and mean the rows that
    // exist at that point: the handshake is declined and then accepted while H1 is the only one,
    // and H2 comes after. Steps without a line often set the stage, like the five orders inserted
    // at once, which later steps pick as O1 to O5. The accounts are deleted at the end, Ada's
    // before Folake's, so a new step that needs either of them belongs above that.
    for (const [sql] of events) {
      // Each statement is awaited before the next is sent, so it sees what the one before has
      // done. The first failure ends the loop, since later steps would run on rows that are absent
      // or in the wrong state.
      await database.query(named(sql)).catch((error: Error) => {
        // The database's message alone doesn't tell which step it belongs to, so the statement is
        // added. It is the text before the ids were filled in, as it stands in the list above.
        throw new Error(`${error.message}: ${sql}`);
      });
    }
    // These rows describe the kinds of events, not the pushes that went out: their texts are
    // templates with placeholders in braces.
    return (await database.query('select * from told_events()')).rows;
  });
  // Drops the SQL of each step and keeps its lines. Equal lines stay: Ada's two enquiries give the
  // same line twice, so two such pushes are required. Amounts are written out instead of computed.
  // In the lowered early share, for instance, the total of 83,000 falls by 20,000 to 63,000, and
  // the 60,500 shrinks in proportion: 60,500 × 63,000 / 83,000 = 45,921.69.
  const told = events.flatMap(([, ...lines]) => lines).sort();
  // Sorted the same way as the expected lines, because pushes to three people have no order in
  // common. What gets compared is therefore which lines arrived and how often, not at which step.
  const read = async () => (await Promise.all(people.map((person) => person.read()))).flat().sort();
  // Pushes arrive after the statements have returned, hence the wait. It ends at the expected
  // number or above, so a surplus doesn't keep it waiting. A wait that fails is swallowed, for the
  // comparison below says more: it shows which lines are absent or extra.
  await untilSo(async () => (await read()).length >= told.length).catch(() => {});
  // Read afresh, as the wait doesn't hand over what it saw. Each line begins with the reader's
  // name, so a push that reaches the wrong person fails here too, even if its words are right.
  expect(await read()).toEqual(told);

  // Tells whether an event is shown by none of the expected lines. In those lines the placeholders
  // are already filled, so only the fixed parts of a template can be looked for, one after the
  // other.
  const isMissing = ({ title, push, notice }: Record<string, string>) => {
    // Cuts the template at its placeholders: “Order Ready · Your {x} is ready at {y}.” would
    // become “Order Ready · Your ”, “ is ready at ” and “.”. Where an event has no push text, its
    // notice is used instead. With a fixed title, the first part includes the separator, so the
    // title “Contact request” isn't taken as shown by a line with “Contact request accepted”.
    const [start, ...rest] = `${title} · ${push ?? notice}`.split(/\{\w+\}/);
    // One line is enough for an event, whoever reads it. Searching the expected lines is as good
    // as searching the pushes, because the comparison above has already proved them equal.
    return !told.some((line) => {
      // The colon and the space tie the first part to the place right after the reader's name. In
      // “Ada: Order Ready · Your Agbada is ready at Folake Couture.” it is found at 3.
      let at = line.indexOf(`: ${start}`);
      // The other parts of that example are found at 30 and 57, so the line shows the event. Once
      // a part is absent, the position has to stay at -1: indexOf takes a negative start as 0, so
      // without the check a later part could still be found from the front and hide the gap. A
      // template that ends in a placeholder leaves an empty last part, which is found wherever the
      // search stands.
      for (const part of rest) if (at >= 0) at = line.indexOf(part, at);
      return at >= 0;
    });
  };
  // Comparing names instead of a count makes a failure print the events that lack an example.
  // Whoever adds an event to told_events() therefore also has to add a step that brings it about,
  // with its line.
  expect(known.filter(isMissing).map(({ event }) => event)).toEqual([]);
});

// The message has 31 × 200 = 6,200 characters, while the whole push must come to fewer than 1,000
// as JSON, so most of the text has to stay out of it.
test('a long text leaves its push short enough for the push service', async () => {
  const ada = await signUpPerson('Ada');
  await runDevAction('office/notify', ada.id, 'The office is closed tomorrow. '.repeat(200));
  // The push may arrive only after the action has returned, so it is waited for. Reading at once
  // could find an empty list and leave the checks below without a push.
  await untilSo(async () => (await pushesTo(ada)).length > 0);
  const [push] = await pushesTo(ada);
  // However short the text gets, the push must still carry the id of a message. The id isn't known
  // beforehand, so only its type is checked.
  expect(push).toMatchObject({ inAppMessageId: expect.any(String) });
  // Measures the push as a whole, with its keys and ids, and not just its text, because a push
  // service limits the whole payload. The length counts characters, not bytes.
  expect(JSON.stringify(push).length).toBeLessThan(1000);
});

/**
 * Signs somebody up and returns what the first test needs of them: the id that goes into the SQL,
 * the name that its placeholder is made from, and a way to read their pushes. The name also begins
 * each of their lines, so it has to be spelled as in the expected ones.
 */
async function openReader(name: string) {
  const { id } = await signUpPerson(name);
  // Fetches the pushes anew at each call, which lets the test poll it. The separator between title
  // and body must be the same here, in the list of steps, in decisionsOn and in isMissing. The id
  // is enough to ask with, which matters because Ada's and Folake's accounts are already deleted
  // when the lines are read.
  const read = async () =>
    (await pushesTo({ id })).map(({ title, body }) => `${name}: ${title} · ${body}`);
  return { id, name, read };
}
