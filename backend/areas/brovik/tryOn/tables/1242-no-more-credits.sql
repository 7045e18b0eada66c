-- Credits for looks are no longer sold. What somebody thought of buying needn't be paid.
update cofra_receivables set status = 'cancelled', updated_at = now()
where tailor_uid = '' and status = 'sent_awaiting_payment';
