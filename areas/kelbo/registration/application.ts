/*
 * Holds the short application form for a business and sends it. Submitting first asks for the
 * person's verification, then checks the form against it, and only then builds the request and
 * passes it to sendOnce. The request is stored through the caller's keep function, so a repeated
 * attempt can hand it back as the kept one.
 */
import { getHumanVerificationAccess } from '@/areas/verification/access';
import { PlainFailure } from '@/base/failure';
import { applyForBusiness, type KelboBusinessApplication } from '@/contract/kelbo/ownBusinesses';
import { type SentRequest, sendOnce } from '@/server/sendOnce';
import { kelboRequest } from '../service/kelboService';
import { canPrepareKelboBusinessApplication, preparedAccess } from './guards';

/**
 * Fields hold what was typed, spaces included; trimming happens on submission.
 */
export interface ApplicationForm {
  legalName: string;
  tradingName: string;
  category: string;
  country: string;
  registration: string;
  description: string;
  /** As what it was sent, while nobody knows whether it has arrived. */
  sent: SentRequest | null;
}

export const emptyApplication: ApplicationForm = {
  legalName: '',
  tradingName: '',
  category: '',
  country: 'NG',
  registration: '',
  description: '',
  sent: null,
};

/**
 * Applies with the short form, if the person's identity is verified at this moment. A corrected application
 * takes the place of the one whose answer was lost.
 */
export async function submitApplication(
  userId: string,
  { sent: kept, ...form }: ApplicationForm,
  keep: (sent: SentRequest) => void,
  unverified: string,
): Promise<void> {
  // Asked anew at each attempt, so an access that has lapsed since the form was opened does not
  // count.
  const access = await getHumanVerificationAccess();
  const { case: current, fullVerified, allowed } = access;
  const [legalName, category] = [form.legalName.trim(), form.category.trim()];
  const mayApply = canPrepareKelboBusinessApplication(
    userId,
    legalName,
    category,
    preparedAccess(access),
  );
  // Each of these refusals ends in the same message from the caller, before anything is sent. Past
  // this line there is a case whose id can go into the application.
  if (!allowed || !current || !mayApply) throw new PlainFailure(unverified);
  const [tradingName, registration] = [form.tradingName.trim(), form.registration.trim()];
  // An optional field left blank is omitted: a trading name of two spaces trims to an empty
  // string, and spreading that adds nothing. The description is sent even when empty.
  const application: KelboBusinessApplication = {
    legal_name: legalName,
    ...(tradingName && { trading_name: tradingName }),
    category,
    country_code: form.country,
    ...(registration && { registration_number: registration }),
    description: form.description.trim(),
    human_verification_case_id: current.id,
    human_verification_status: fullVerified ? 'verified' : 'pop_temporary',
  };
  // The form here is without its sent part, which was taken out as kept. Left in, it would make
  // the same form look different once a request had been stored.
  await sendOnce([userId, form], { kept, keep }, ({ id, earlier }) =>
    kelboRequest(applyForBusiness, { ...application, request_id: id, replaces: [...earlier] }),
  );
}
