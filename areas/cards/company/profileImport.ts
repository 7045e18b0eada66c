/** One value of a card, and where it came from. */
interface BcgCardField {
  key: string;
  value: string;
  visible: boolean;
  origin: 'orvanta-profile' | 'manual';
  /** The person's own value replaces the profile's. */
  overridden: boolean;
  verified: false;
}

const identities = ['personal', 'professional', 'business'] as const;
type CardIdentity = (typeof identities)[number];

interface BcgFieldImport {
  owner: string;
  identity: CardIdentity;
  updateMode: 'manual';
  fields: BcgCardField[];
}

type Candidates = Partial<Record<string, string>>;

/** Nothing else of a profile may get onto a card by itself. */
export const G_IMPORTABLE_FIELDS = ['name', 'phone'] as const;

export const safeProfileCandidates = (user: { name?: string; phone?: string } | null) => ({
  name: (user?.name ?? '').trim().slice(0, 120),
  phone: (user?.phone ?? '').trim().slice(0, 60),
});

/** Takes the chosen fields over from the profile, but for those that the person has replaced. */
export function importApprovedFields(
  owner: string,
  identity: CardIdentity,
  fields: BcgCardField[],
  candidates: Candidates,
  keys: string[],
  { replaceOverrides = false } = {},
): BcgFieldImport {
  if (!/^[\da-f-]{36}$/i.test(owner)) {
    throw new Error('BCG requires an authenticated account owner');
  }
  if (!identities.includes(identity)) throw new Error('Unsupported card identity');
  const imported = fields.map((field): BcgCardField => ({ ...field, verified: false }));
  for (const key of new Set(keys)) {
    if (!(G_IMPORTABLE_FIELDS as readonly string[]).includes(key)) {
      throw new Error('This profile field is not authorized for BCG import');
    }
    const value = (candidates[key] ?? '').trim();
    const place = imported.findIndex((field) => field.key === key);
    const existing = imported[place];
    if (!value || (existing?.overridden && !replaceOverrides)) continue;
    const field: BcgCardField = {
      key,
      value,
      visible: existing?.visible ?? true,
      origin: 'orvanta-profile',
      overridden: false,
      verified: false,
    };
    imported.splice(existing ? place : imported.length, 1, field);
  }
  return { owner, identity, updateMode: 'manual', fields: imported };
}

/** What the person typed in place of a field, wherever it came from before. */
export const manualFieldEdit = (
  fields: BcgCardField[],
  key: string,
  value: string,
  visible = true,
): BcgCardField[] => [
  ...fields.filter((field) => field.key !== key),
  { key, value: value.trim(), visible, origin: 'manual', overridden: true, verified: false },
];

export const visibleCardFields = (fields: BcgCardField[]): BcgCardField[] =>
  fields
    .filter(({ visible, value }) => visible && value.trim())
    .map((field) => ({ ...field, verified: false }));

/** What the profile says by now of the fields that were taken from it. */
export const pendingProfileChanges = (fields: BcgCardField[], profile: Record<string, unknown>) =>
  fields.flatMap(({ key, value, origin, overridden }) => {
    const newValue = String(profile[key] ?? '');
    const isOutdated = origin === 'orvanta-profile' && !overridden && newValue !== value;
    return isOutdated && newValue ? [{ field: key, oldValue: value, newValue }] : [];
  });
