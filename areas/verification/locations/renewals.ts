/**
 * Whether a reopened residence was saved and proven again, by case id. Kept while the app runs, so
 * that opening the documents in between doesn't lose it.
 */
const renewals = new Map<string, 'saved' | 'proven'>();

export const renewal = {
  save: (caseId: string) => renewals.set(caseId, 'saved'),
  prove: (caseId: string) => {
    if (renewals.has(caseId)) renewals.set(caseId, 'proven');
  },
  isComplete: (caseId: string) => renewals.get(caseId) === 'proven',
  /** Call it after a submission. If the residence is reopened again, it needs a new proof. */
  end: (caseId: string) => renewals.delete(caseId),
};
