/*
 * Describes what is sent and received when somebody writes to a business, reads the answers, and
 * when the business hands the enquiry on among its people. The calls made with kelboPath have
 * addresses of their own, while those made with kelboAction share one address and also say in
 * which capacity somebody acts. Both kinds use the same decoders for enquiries and responses.
 * Moves of a case build on the revision that caseDetails returns.
 */
import {
  array,
  boolean,
  type DecoderType,
  integer,
  nullable,
  nullish,
  object,
  optional,
  record,
  string,
  uuid,
} from 'decoders';

import { text } from '../values';
import { kelboAction, kelboPath } from './paths';

/** Why somebody writes to a business, which decides who there gets to read it. */
export const KELBO_PURPOSES = [
  { value: 'general', label: 'General Enquiry' },
  { value: 'quotation', label: 'Request for Quotation' },
  { value: 'technical-support', label: 'Technical Support' },
  { value: 'products-services', label: 'Products & Services' },
  { value: 'partnership', label: 'Business Partnership' },
  { value: 'procurement', label: 'Procurement / Supply' },
  { value: 'complaint-dispute', label: 'Complaint / Dispute' },
  { value: 'other', label: 'Other' },
] as const;

/** What a business can route besides the purposes. */
export const KELBO_ROUTES = [
  ...KELBO_PURPOSES,
  { value: 'fallback', label: 'Fallback queue' },
  { value: 'escalation', label: 'Escalation queue' },
] as const;

/**
 * The id has to be a string: one enquiry without it makes array(enquiry) refuse the whole list.
 */
const enquiry = object({
  id: string,
  subject: text,
  message: text,
  /** "sent", "acknowledged" or "responded". */
  status: text,
  to_business_id: text,
  sender_name: text,
  business_name: text,
  /** Of a received one: who takes care of it. */
  assignee_name: text,
});
export type KelboEnquiry = DecoderType<typeof enquiry>;

const response = object({ id: string, message: text, created_at: text });
export type KelboResponse = DecoderType<typeof response>;

/**
 * Two lists by path and two by action reply with this, so a change to the enquiry decoder reaches
 * all four.
 */
const enquiries = { reply: array(enquiry) };
const responses = array(response);
/**
 * Part of both ways to submit, which name the business differently: to_business_id by path,
 * businessId by action.
 */
const letter = { purpose: string, subject: string, message: string };

export const sentEnquiries = kelboPath('GET /enquiries/sent', enquiries);
export const receivedEnquiries = kelboPath('GET /enquiries/received', enquiries);
export const enquiryResponses = kelboPath('GET /enquiries/:enquiryId/responses', {
  request: { enquiryId: string },
  reply: responses,
});
export const replyToEnquiry = kelboPath('POST /enquiries/:enquiryId/replies', {
  request: { enquiryId: string, message: string },
});
export const submitEnquiry = kelboPath('POST /enquiries', {
  request: { to_business_id: string, ...letter },
});

export const enquirySent = kelboAction('enquiry.sent', enquiries);
export const enquiryInbox = kelboAction('enquiry.inbox', enquiries);
export const enquiryThread = kelboAction('enquiry.thread', {
  request: { enquiryId: string },
  reply: responses,
});
/**
 * Unlike submitEnquiry, this needs a requestId, which the caller has to supply as a UUID.
 */
export const enquirySubmit = kelboAction('enquiry.submit', {
  request: {
    businessId: string,
    requestId: uuid,
    /** Tries with other words, whose answers were lost. */
    replaces: optional(array(uuid)),
    ...letter,
  },
});
export const enquiryReply = kelboAction('enquiry.reply', {
  request: { enquiryId: string, message: string },
});

const queue = object({ id: string, name: string });

/** Where an enquiry lies within the business that has received it. */
const enquiryCase = object({
  caseId: string,
  revision: integer,
  status: text,
  /** Null is the general queue. */
  departmentId: nullable(string),
  departmentName: text,
  assigneeName: text,
  departments: array(queue),
  handlers: array(object({ id: string, name: text, departmentId: nullable(string) })),
  canHandover: boolean,
  canReply: boolean,
  history: array(
    object({
      revision: integer,
      action: text,
      departmentName: text,
      assigneeName: text,
      createdAt: text,
      reason: text,
    }),
  ),
});
export type EnquiryCase = DecoderType<typeof enquiryCase>;

export const caseDetails = kelboAction('case.details', {
  request: { enquiryId: string },
  reply: enquiryCase,
});

/**
 * A move names the revision it starts from: after caseDetails has returned 3, it sends 3. The
 * moves declare no reply, so the number for the next one comes from loading caseDetails again.
 */
const move = { enquiryId: string, expectedRevision: integer, reason: string };
export const caseAssign = kelboAction('case.assign', { request: { ...move, assigneeId: string } });
/**
 * The departmentId can be null, for the general queue, but it can't be left out: nullable refuses
 * undefined.
 */
export const caseTransfer = kelboAction('case.transfer', {
  request: { ...move, assigneeId: string, departmentId: nullable(string) },
});
export const caseEscalate = kelboAction('case.escalate', { request: move });

/**
 * A purpose without a department has to be absent from the routes, since record(string) refuses
 * null as a value.
 */
const workflowSettings = object({
  departments: array(queue),
  /** Department ids by purpose. */
  routes: record(string),
});
export type WorkflowSettings = DecoderType<typeof workflowSettings>;

const ofBusiness = { businessId: string };
export const workflowOf = kelboAction('workflow.settings', {
  request: ofBusiness,
  reply: workflowSettings,
});
export const addDepartment = kelboAction('workflow.department.add', {
  request: { ...ofBusiness, name: string },
  reply: workflowSettings,
});
/**
 * Here a departmentId that is left out decodes to null, so both mean the same. The reply holds the
 * complete settings, as after addDepartment.
 */
export const setRoute = kelboAction('workflow.route.set', {
  request: { ...ofBusiness, purpose: string, departmentId: nullish(string, null) },
  reply: workflowSettings,
});
