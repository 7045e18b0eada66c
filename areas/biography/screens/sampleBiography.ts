/*
 * Provides an invented person's claims and a finished story for showing the biography screens with
 * sample content. The raw claims are the common source: sampleClaims is made from them by the
 * contract's verify, and sampleStory cites their ids. All of it is built once, when the module is
 * loaded.
 */
import { mirelClaim } from '@/contract/biography/records';

/** An invented person's claims. */
const claims = [
  {
    id: '0b6f3c1e-5d0a-4c55-9a67-1f2f60f4a001',
    category: 'employment',
    statement: 'Network technician at Harbour Link Services.',
    start_date: '2013-01-01',
    end_date: '2017-12-31',
  },
  {
    id: '0b6f3c1e-5d0a-4c55-9a67-1f2f60f4a002',
    category: 'employment',
    statement: 'Infrastructure lead at Savanna Communications.',
    start_date: '2018-01-01',
    end_date: '2022-12-31',
  },
  {
    id: '0b6f3c1e-5d0a-4c55-9a67-1f2f60f4a003',
    category: 'specialisation',
    statement: 'Fibre networks are part of my professional specialisation.',
    verification_status: 'source_verified',
  },
  {
    id: '0b6f3c1e-5d0a-4c55-9a67-1f2f60f4a004',
    category: 'project_portfolio',
    statement: 'Riverside community network — design and build.',
  },
  {
    id: '0b6f3c1e-5d0a-4c55-9a67-1f2f60f4a005',
    category: 'professional_activity',
    statement: 'I advise towns on shared infrastructure.',
  },
  {
    id: '0b6f3c1e-5d0a-4c55-9a67-1f2f60f4a006',
    category: 'education',
    statement: 'Diploma in telecommunications — Lakeside Polytechnic.',
    start_date: '2012-01-01',
    attestation_status: 'not_requested',
  },
];

/**
 * The default comes before the spread, so a claim's own status wins: the fibre networks claim
 * stays 'source_verified' and the others become 'unverified'.
 */
export const sampleClaims = claims.map((claim) =>
  mirelClaim.verify({ verification_status: 'unverified', ...claim }),
);

/**
 * Order matters, because each text is paired with the claim at the same index.
 */
const texts = [
  'Ngozi began her career in 2013, keeping the networks of busy ports alive.',
  'From 2018 she led the teams that brought fibre to six cities.',
  'Her expertise lies in fibre networks that stay up when the power does not.',
  'With her neighbours she planned and built the Riverside community network.',
  'Today she advises towns that want to share what they build.',
];

/**
 * The first paragraph cites the first claim, the second the second, and so on. With five texts and
 * six claims, the diploma is cited by no paragraph but still appears in source_claim_ids.
 */
export const sampleStory = {
  short_introduction:
    'Ngozi Balogun plans and builds the networks that connect communities and their businesses.',
  full_biography: texts.join('\n\n'),
  paragraphs: texts.map((text, index) => ({ text, source_ids: [claims[index]?.id ?? ''] })),
  source_claim_ids: claims.map(({ id }) => id),
  style: 'executive',
  approved_at: '2026-11-18T10:00:00Z',
};
