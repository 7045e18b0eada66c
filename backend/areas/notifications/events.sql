-- Everything that the server tells people by itself, in the transaction in which it happens. An event is the
-- type of its push, by which phones know what to open; after a slash follows which of several it is.
-- "reader" and "opens" are facts of the event: who hears of it, and the record that a tap opens. Names in
-- braces are facts, too. What has a notice is also listed in Brovik Manager, in these words; without words of
-- its own, the push has the same. Urgent is what somebody waits for, and what moves money: it wakes the phone.
create function told_events() returns table (
  event text, reader text, opens text, is_urgent boolean, title text, push text, notice text
)
language sql immutable as $$
  values
    -- Businesses and their clients
    ('brovik_handshake_request', 'businessUid', 'handshakeId', true, 'New Handshake Request', null,
      '{clientName} sent you a handshake request.'),
    ('brovik_handshake_accepted', 'clientUid', 'handshakeId', false, 'Handshake Accepted', null,
      '{businessName} accepted your handshake.'),
    ('brovik_handshake_declined', 'clientUid', 'handshakeId', false, 'Handshake Declined', null,
      '{businessName} declined your handshake.'),
    ('brovik_business_card', 'clientUid', 'cardId', false, 'New Business Card', null,
      '{businessName} sent you a Business Card.'),
    ('brovik_business_card_accepted', 'businessUid', 'cardId', false, 'Business Card Saved',
      '{clientName} saved your Business Card.', null),

    -- What clients ask for. Counter-offers and approvals change the notice of the request.
    ('brovik_job_request', 'businessUid', 'requestId', true, 'New Incoming Job', null,
      '{clientName} sent a request: {garment}.'),
    ('brovik_market_interest', 'businessUid', 'requestId', true, 'New Market Purchase Interest', null,
      '{clientName} is interested in {garment}.'),
    ('brovik_job_terms_proposed', 'clientUid', 'requestId', true, 'Tailor Sent Job Terms', null,
      '{businessName} sent pricing and withdrawal terms for your approval.'),
    ('brovik_market_terms_proposed', 'clientUid', 'requestId', true, 'Market Bargain Updated', null,
      '{businessName} sent a ready-to-wear price and delivery proposal for your approval.'),
    ('brovik_job_terms_countered', 'businessUid', 'requestId', true, 'Counter Offer',
      '{clientName} sent a counter offer.', null),
    ('brovik_market_terms_countered', 'businessUid', 'requestId', true, 'Counter Offer',
      '{clientName} sent a counter offer for {garment}.', null),
    ('brovik_job_terms_approved', 'businessUid', 'requestId', true, 'Terms Approved',
      '{clientName} approved your terms.', null),
    ('brovik_market_terms_approved', 'businessUid', 'requestId', true, 'Terms Approved',
      '{clientName} approved your terms for {garment}.', null),
    ('brovik_job_request_accepted', 'clientUid', 'requestId', false, 'Terms Accepted — Order Preparation',
      null, '{businessName} accepted the approved terms. Your order is now being prepared.'),
    ('brovik_job_request_declined', 'clientUid', 'requestId', false, 'Job Request Declined', null,
      '{businessName} declined your job request.'),
    ('brovik_job_request_declined/deleted', 'clientUid', 'requestId', false, 'Job Request Deleted', null,
      '{businessName} has deleted your request for {garment}, and won’t answer it any more.'),
    ('brovik_proforma_invoice', 'clientUid', 'piId', true, 'New Proforma Invoice', null,
      '{businessName} sent you Proforma Invoice {piNo}.'),

    -- Orders
    ('order_ready', 'clientUid', 'orderId', true, 'Order Ready',
      'Your {garment} is ready at {businessName}.',
      '{serialNo} for {clientName} is ready for pickup or delivery.'),
    ('order_dispatched', 'clientUid', 'orderId', true, 'Order On Its Way', null,
      '{businessName} has sent your {garment}.'),
    ('order_dispatched/paid', 'clientUid', 'orderId', true, 'Order On Its Way', null,
      '{businessName} has sent your {garment}. Once you have it, “Confirm Receipt” lets the tailor have the money.'),
    ('order_handed_over', 'clientUid', 'orderId', true, 'Order Handed Over', null,
      '{businessName} has handed your {garment} over.'),
    ('order_handed_over/paid', 'clientUid', 'orderId', true, 'Order Handed Over', null,
      '{businessName} has handed your {garment} over. “Confirm Receipt” lets the tailor have the money.'),
    ('order_cancelled', 'clientUid', 'orderId', true, 'Order Cancelled',
      '{businessName} has cancelled your {garment}.', '{serialNo} was cancelled by the tailor.'),
    ('order_cancelled/closed', 'clientUid', 'orderId', true, 'Account Closed', null,
      '{businessName} has closed. Your order {serialNo} is cancelled.'),
    ('order_cancelled/deleted', 'clientUid', 'orderId', true, 'Order Deleted', null,
      '{businessName} has deleted your order: {garment}.'),
    ('order_reopened', 'clientUid', 'orderId', false, 'Order Reopened',
      '{businessName} has taken up your {garment} again.', '{serialNo} was taken up again by the tailor.'),
    ('order_client_left', 'businessUid', 'orderId', true, 'Account Closed', null,
      '{clientName} has deleted their account. Their order {serialNo} stays with you.'),
    ('brovik_verified_job_rating', 'businessUid', 'orderId', false, 'New Verified Customer Rating', null,
      'A completed job received {stars}/5 stars.'),

    -- Only the business's phone knows its plans for pickup and delivery, and tells of them.
    ('pickup_scheduled', 'clientUid', 'orderId', false, 'Pickup Scheduled', null,
      '{serialNo} pickup has been scheduled for {date}.'),
    ('delivery_requested', 'clientUid', 'orderId', true, 'Delivery Requested', null,
      '{serialNo} is going to be delivered to you.'),
    ('ready_for_pickup', 'clientUid', 'orderId', true, 'Ready For Pickup', null,
      '{serialNo} can be picked up.'),
    ('out_for_delivery', 'clientUid', 'orderId', true, 'Out For Delivery', null,
      '{serialNo} is on its way to you.'),

    -- The market
    ('brovik_market_fulfilment/packaged', 'clientUid', 'agreementId', false, 'Market Purchase',
      '{garment} is packaged now.', null),
    ('brovik_market_fulfilment/in_transit', 'clientUid', 'agreementId', true, 'Market Purchase',
      '{garment} is on its way to you. Once you have it, “Confirm Receipt” lets {businessName} have the money.',
      null),
    ('brovik_market_fulfilment/delivered', 'businessUid', 'agreementId', true, 'Market Purchase',
      '{clientName} has received {garment}.', null),
    ('order/sale_cancelled', 'clientUid', 'agreementId', false, 'Market Sale Cancelled',
      '{businessName} has cancelled the sale of {garment}. You haven’t paid for it.', null),

    -- Money of orders and sales
    ('cofra_payment_received', 'businessUid', 'piId', true, 'Cofra Payment Received', null,
      'Payment of {amount} received for {piNo}.'),
    ('cofra_payment_released', 'businessUid', 'orderId', true, 'Money In Your Wallet', null,
      '{amount} for {garment}, {clientName}, is in your Cofra wallet now.'),
    ('cofra_payment_refunded', 'businessUid', 'piId', true, 'Payment Given Back', null,
      '{amount} that {clientName} had paid for {garment} went back to them.'),
    ('cofra/refunded', 'clientUid', 'orderId', true, 'Your Money Is Back',
      '{amount} from {businessName} for {garment} is in your Cofra wallet.', null)
$$;
