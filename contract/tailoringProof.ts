/*
 * Declares the database procedures for what follows a delivery: confirming the receipt, returning
 * goods, rating the work, and arguing a case with messages and attachments. Each declaration pairs
 * the database types of the parameters with the type that the caller gets back. That second type
 * is only a TypeScript argument and no decoder stands here, so results typed `unknown` have to be
 * narrowed before use.
 */
import { procedure } from './procedures';

/**
 * Null has to be ruled out first, and each value is `unknown`, so a field needs its own check
 * before it is used.
 */
type Answer = Record<string, unknown> | null;

/** The server's clock counts, not `p_receipt_at`. */
export const confirmOrderReceipt = procedure('brovik_confirm_order_receipt', {
  p_order_id: 'text',
  p_evidence_id: 'text',
  p_receipt_at: 'timestamp with time zone',
}).returns<Answer>();

/**
 * Takes the id of an agreement where `confirmOrderReceipt` takes that of an order; the two aren't
 * interchangeable, though both are plain text.
 */
export const confirmMarketReceipt = procedure('brovik_confirm_market_receipt', {
  p_agreement_id: 'text',
  p_evidence_id: 'text',
  p_receipt_at: 'timestamp with time zone',
}).returns<Answer>();

/** Until when a transaction can be complained of or given back. */
export interface BrovikTransactionEligibility {
  disputeEligible: boolean;
  disputeEligibilityExpiryTimestamp: string | null;
  /**
   * Has three states: a plain `!returnEligible` would treat null, which says neither yes nor no,
   * like false.
   */
  returnEligible: boolean | null;
  returnEligibilityExpiryTimestamp: string | null;
  eligibilityPreservedByActiveCase: boolean;
  /**
   * Measure the time left from this and not from the phone's clock: an expiry at 12:00 with 11:45
   * here leaves 15 minutes, whatever the phone shows.
   */
  serverNow: string;
}

/** Null before the receipt. */
export const getTransactionEligibility = procedure('brovik_get_transaction_eligibility', {
  p_transaction_type: 'text',
  p_transaction_id: 'text',
}).returns<BrovikTransactionEligibility | null>();

/** These return the changed row of the return. */
export const attachEvidenceToReturn = procedure('brovik_attach_return_evidence', {
  p_return_id: 'text',
  p_evidence_id: 'text',
  p_stage: 'text',
}).returns<Answer>();

/**
 * Carries no evidence itself; that goes through `attachEvidenceToReturn`, under the same return
 * id.
 */
export const dispatchReturnProcedure = procedure('brovik_dispatch_approved_return', {
  p_return_id: 'text',
}).returns<Answer>();

/**
 * Findings and decision travel in one call. The evidence goes as a list of ids, unlike the single
 * id of `attachEvidenceToReturn`. Conditions and decision are plain text, so the compiler doesn't
 * notice a misspelt one.
 */
export const submitInspection = procedure('brovik_submit_return_inspection', {
  p_return_id: 'text',
  p_packaging_condition: 'text',
  p_item_condition: 'text',
  p_correct_item: 'boolean',
  p_appears_altered: 'boolean',
  p_appears_used: 'boolean',
  p_post_delivery_damage: 'boolean',
  p_media_evidence_ids: 'text[]',
  p_notes: 'text',
  p_decision: 'text',
  p_rejection_reason: 'text',
}).returns<Answer>();

export const decideReturnedGarment = procedure('brovik_market_return_inventory_action', {
  p_return_id: 'text',
  p_action: 'text',
}).returns<Answer>();

/**
 * The five ratings are whole numbers, so 4.5 doesn't fit.
 */
export const submitJobRating = procedure('brovik_submit_job_rating', {
  p_order_id: 'text',
  p_overall_rating: 'integer',
  p_workmanship_rating: 'integer',
  p_fit_rating: 'integer',
  p_timeliness_rating: 'integer',
  p_communication_rating: 'integer',
  p_review_text: 'text',
  p_attribution_mode: 'text',
}).returns<Answer>();

export const listMyJobRatings = procedure('brovik_list_my_job_ratings', {}).returns<unknown>();

export const ratingOfOrder = procedure('brovik_rating_of_order', {
  p_order_id: 'text',
}).returns<unknown>();

export const listPublicJobRatings = procedure('brovik_list_public_business_ratings', {
  p_business_uid: 'text',
}).returns<unknown>();

/**
 * The transaction is named by type and id together, as in `getTransactionEligibility`. Each field
 * of the result is optional and the result can be null, so check `caseId` before going on with it.
 */
export const createCase = procedure('brovik_create_dispute_case', {
  p_transaction_type: 'text',
  p_transaction_id: 'text',
  p_reason: 'text',
  p_requested_outcome: 'text',
  p_description: 'text',
}).returns<{ caseId?: string; caseReference?: string; duplicate?: boolean } | null>();

export const listCasesOfTransaction = procedure('brovik_list_dispute_cases_for_transaction', {
  p_transaction_type: 'text',
  p_transaction_id: 'text',
}).returns<unknown>();

/**
 * One type holds for the whole list of ids, so transactions of two types take two calls.
 */
export const listCasesOfTransactions = procedure('brovik_list_dispute_cases_for_transactions', {
  p_transaction_type: 'text',
  p_transaction_ids: 'text[]',
}).returns<unknown>();

export const getCase = procedure('brovik_get_dispute_case', {
  p_ticket_id: 'uuid',
}).returns<Answer>();

/**
 * There is a limit but no starting point, so reaching further means asking again with a greater
 * limit.
 */
export const listCaseMessages = procedure('brovik_list_dispute_case_messages', {
  p_ticket_id: 'uuid',
  p_limit: 'integer',
}).returns<unknown>();

/** A message that is sent again with the same `p_client_message_id` counts once. */
export const sendCaseMessage = procedure('brovik_send_dispute_case_message', {
  p_ticket_id: 'uuid',
  p_body: 'text',
  p_client_message_id: 'text',
}).returns<Answer>();

/**
 * Sends the storage path and a description of the file, not its bytes.
 */
export const addCaseAttachment = procedure('brovik_add_dispute_case_attachment', {
  p_ticket_id: 'uuid',
  p_attachment_kind: 'text',
  p_storage_path: 'text',
  p_mime_type: 'text',
  p_original_name: 'text',
  p_size_bytes: 'bigint',
  p_duration_ms: 'bigint',
  p_file_hash: 'text',
  p_hash_algorithm: 'text',
  p_caption: 'text',
  p_client_message_id: 'text',
}).returns<Answer>();

export const listActionCenterEvents = procedure('brovik_list_action_center_events', {
  p_limit: 'integer',
}).returns<unknown>();

export const markActionCenterEvent = procedure('brovik_mark_action_center_event', {
  p_event_id: 'uuid',
  p_actioned: 'boolean',
}).returns<Answer>();
