/**
 * How far people have come with a residence that the office sent back, by their case. It lasts while
 * the app runs: who looks at the documents in between doesn't have to prove the place again.
 */
const renewals = new Map<string, 'saved' | 'proven'>();

export const renewal = {
  /** The place is named anew; where the phone is has to follow. */
  save: (caseId: string) => renewals.set(caseId, 'saved'),
  prove: (caseId: string) => {
    if (renewals.has(caseId)) renewals.set(caseId, 'proven');
  },
  isComplete: (caseId: string) => renewals.get(caseId) === 'proven',
  /** The case is out of the person's hands. When it comes back, all of it is asked for again. */
  end: (caseId: string) => renewals.delete(caseId),
};
