/*
 * Checks that two phones of one business can change the same record, one of them offline, without
 * losing each other's work. The cases are tables of stories, and `changeOnBoth` plays each one:
 * the record is created, both phones load it, each makes its change, and the stored record is
 * compared once the offline phone has sent everything. The order stories are about which status
 * wins, the others about fields that have to survive side by side. The last test follows an item
 * of the Action Center from one phone to the other.
 */
import { takeFilm } from '@/backend/testing/films';
import { onBothRoads } from '@/backend/testing/roads';
import type { Person } from '@/backend/testing/server';
import { until } from '@/backend/testing/waiting';
import { type Business, openBusiness } from '@/backend/testing/workshops';
import { openWorkspacePhone } from '@/backend/testing/workspacePhone';

/**
 * A function, so that the modules are required when a phone is opened and not when the test file
 * loads.
 */
const loadPhone = () => ({
  ...(require('./clients/book/clientBook') as typeof import('./clients/book/clientBook')),
  ...(require('./clients/measurements/worksheet') as typeof import('./clients/measurements/worksheet')),
  ...(require('./orders/changeOrder') as typeof import('./orders/changeOrder')),
  ...(require('./orders/jobForm') as typeof import('./orders/jobForm')),
  ...(require('./orders/notes') as typeof import('./orders/notes')),
  ...(require('./orders/orders') as typeof import('./orders/orders')),
  ...(require('./orders/statuses') as typeof import('./orders/statuses')),
  ...(require('./orders/takeJob') as typeof import('./orders/takeJob')),
  ...(require('./policies/policies') as typeof import('./policies/policies')),
  ...(require('./showcase/catalog') as typeof import('./showcase/catalog')),
  ...(require('./showcase/entryForm') as typeof import('./showcase/entryForm')),
  ...(require('./showcase/listings/market') as typeof import('./showcase/listings/market')),
  ...(require('./showcase/listings/listingForm') as typeof import('./showcase/listings/listingForm')),
  ...(require('./showcase/listings/saveListing') as typeof import('./showcase/listings/saveListing')),
  ...(require('./workshop/actionCenter') as typeof import('./workshop/actionCenter')),
  ...(require('./workshop/staff') as typeof import('./workshop/staff')),
  ...(require('./workspace/business/business') as typeof import('./workspace/business/business')),
  ...(require('./workspace/business/saveBusiness') as typeof import('./workspace/business/saveBusiness')),
  ...(require('./workspace/frame') as typeof import('./workspace/frame')),
  ...(require('./workspace/unsent') as typeof import('./workspace/unsent')),
  ...(require('@/store/appStore') as typeof import('@/store/appStore')),
});

async function open(person: Person) {
  const phone = await openWorkspacePhone(person, 'business', loadPhone);
  const { workspace } = phone;
  phone.openTab(workspace, 'marketplace');
  const loaders = [
    ...[phone.clientBookLoader, phone.catalogLoader, phone.staffLoader],
    ...[phone.businessLoader, phone.marketFeed, phone.ordersLoader],
  ];
  // One phone goes offline soon after this, so it needs its records beforehand: all six loaders
  // have to be done before a story begins.
  await until(workspace, () => loaders.every((loader) => loader.hasLoaded(workspace)));
  // The policies aren't among the loaders above; a VAT rate that is no longer empty shows that
  // they have come.
  await until(workspace, () => phone.policies.of(workspace).financeSettings.vatPercent !== '');
  // Tells this phone's own store whether it is online and repeats the same id and token, so the
  // other phone isn't affected.
  const setOnline = (isOnline: boolean) =>
    phone.useAppStore.getState().setOnlineSessionState(person.id, person.token, false, isOnline);
  return { ...phone, setOnline };
}

type Phone = Awaited<ReturnType<typeof open>>;

/**
 * The fields are not in the order of the calls: `create` runs before the phones open, then `home`,
 * then `shop`, then `homeLater`.
 */
interface Story {
  create: (owner: Business) => Promise<unknown>;
  /** What the shop's phone changes while the other one has no network. */
  shop: (phone: Phone, owner: Business) => Promise<unknown>;
  /**
   * What the offline phone does. It runs before `shop`, so it starts from the record as it was
   * created.
   */
  home: (phone: Phone) => unknown;
  /** Once it has a network again. */
  homeLater?: (phone: Phone) => Promise<unknown>;
  /**
   * Read through the owner's server calls and not from a phone, so it shows what was really
   * stored.
   */
  stored: (owner: Business) => Promise<unknown>;
  /**
   * Only the fields named here are compared; the record may hold more.
   */
  expected: object;
}

/**
 * Arrays are matched by position and length, so the order of Hip and Waist matters in the expected
 * value too.
 */
const measured = (hip: string, waist: string, unit = 'cm') => [
  { label: 'Hip', value: hip, unit },
  { label: 'Waist', value: waist, unit },
];

/**
 * Name and code are the same each time, so both phones mean the same member. A field that isn't
 * passed is left alone, and the story expects the department to be kept.
 */
const typeMember = (phone: Phone, form: object) => {
  phone.editStaffForm(phone.workspace, { name: 'Musa', code: 'T1', ...form });
  return phone.saveStaffProfile(phone.workspace);
};

const work = { id: 'W1', jobTitle: 'Agbada', garmentType: 'Agbada', completionDate: '2027-01-05' };
/**
 * Changes the draft without saving it. The offline phone can therefore type now and save in
 * `homeLater`.
 */
const editWork = (phone: Phone, draft: object) => {
  phone.editCatalogEntry(phone.workspace, phone.catalog.of(phone.workspace).catalog[0]!);
  phone.changeDraft(phone.workspace, draft);
};

const listing = { title: 'Adire Gown', garmentType: 'Gown', material: 'Adire', quantity: 3 };
/**
 * Though async, it awaits nothing, so the form is already changed when the call returns. A caller
 * that doesn't wait for it relies on this; with an await in here, it would have to.
 */
const editListing = async (phone: Phone, changes: object) => {
  const [stored] = phone.market.of(phone.workspace).marketListings;
  phone.editMarketListing(phone.workspace, stored!);
  phone.changeListing(phone.workspace, changes);
};

/**
 * Looks the order up anew on each call, because its state changes during a story. The first one is
 * enough, as a story creates a single order for its business.
 */
const jobOn = ({ workspace, orders }: Phone) => orders.of(workspace).orders[0]!;
const give = (phone: Phone, tailorName: string) =>
  phone.assignTailor(phone.workspace, jobOn(phone).id, { tailorId: '', tailorName });
/**
 * One after the other, so that the steps are taken in the order given.
 */
const move = async (phone: Phone, ...statuses: string[]) => {
  for (const status of statuses) {
    await phone.changeOrderStatus(phone.workspace, jobOn(phone).id, status);
  }
};
const openDraft = (phone: Phone) => {
  phone.takeUpDraft(phone.workspace, jobOn(phone));
  return phone.openOrder(phone.workspace);
};

/**
 * The two parts that the order stories share. The order's id is built from the business id, which
 * keeps the stories' orders apart on the server.
 */
const orderIn = (status: string): Pick<Story, 'create' | 'stored'> => ({
  create: ({ id, ...owner }) =>
    owner.upsertBrovikOrder(`BM-${id}`, {
      ...{
        businessUid: id,
        clientName: 'Bola',
        description: 'Wine aso-oke',
        status,
        dueDate: '15/02/2027',
      },
      ...{ subtotal: 20_000, applyVat: true },
    }),
  stored: ({ id, ...owner }) => owner.getOrder(`BM-${id}`),
});

const orderStories: [string, Story][] = [
  [
    'order that is given to somebody after it was finished',
    {
      ...orderIn('pending'),
      // The assignment is made on a phone that still sees the order as pending. When it arrives
      // late, it must add the name without pulling the status back from ready.
      shop: (phone) => move(phone, 'ready'),
      home: (phone) => give(phone, 'Musa'),
      expected: { status: 'ready', assignedTailorName: 'Musa' },
    },
  ],
  [
    'order that goes on after it was given to somebody',
    {
      ...orderIn('pending'),
      shop: (phone) => give(phone, 'Musa'),
      // Two offline steps have to arrive on top of the assignment: the order ends in sewing and
      // keeps the name.
      home: (phone) => move(phone, 'cutting', 'sewing'),
      expected: { status: 'sewing', assignedTailorName: 'Musa' },
    },
  ],
  [
    'order that is finished after it has left',
    {
      ...orderIn('sewing'),
      async shop(phone, owner) {
        // The order has to be ready before it can be sent off, and the handover carries the id of
        // a film taken for this very order.
        await move(phone, 'ready');
        const { id } = jobOn(phone);
        const film = await takeFilm(owner, 'tb_original_packaging_video', { order_id: id });
        const sent = { packagingEvidenceId: film, handoverStatus: 'dispatched' };
        await phone.changeOrder(phone.workspace, jobOn(phone), sent, { type: 'x', title: 'Sent' });
      },
      // Repeats a step that the shop has already taken. Arriving late, it must not undo the
      // handover.
      home: (phone) => move(phone, 'ready'),
      expected: { status: 'ready', handoverStatus: 'dispatched' },
    },
  ],
  [
    'order that is finished after it was cancelled',
    {
      ...orderIn('sewing'),
      shop: (phone) => phone.cancelOrder(phone.workspace, jobOn(phone).id),
      // The note and the status are separate changes. The order stays cancelled, so the late
      // "ready" has no effect, but the note written before it must still get through.
      async home(phone) {
        const { id } = jobOn(phone);
        phone.typeNote(phone.workspace, id, 'Neck opened by 1 cm');
        await phone.addProductionNote(phone.workspace, id);
        await move(phone, 'ready');
      },
      expected: { status: 'cancelled', productionNotes: [{ note: 'Neck opened by 1 cm' }] },
    },
  ],
  [
    'draft that is opened after its work has begun',
    {
      ...orderIn('draft'),
      // The shop opens the draft and starts the work. The other phone opens the same draft
      // offline, and that late opening must not set the order back from cutting.
      async shop(phone) {
        await openDraft(phone);
        await move(phone, 'cutting');
      },
      home: openDraft,
      expected: { status: 'cutting' },
    },
  ],
];

/**
 * Here the phones mostly change different fields of one record. The later save must carry over
 * only what its own phone has changed, or it would bring old values back.
 */
const otherStories: [string, Story][] = [
  [
    'client',
    {
      create: ({ id, ...owner }) => owner.upsertBrovikClient(id, 'C1', { name: 'Bola' }),
      shop: (phone) => phone.saveClient(phone.workspace, 'C1', { name: 'Bola Ade', notes: 'Tall' }),
      home: (phone) => phone.saveClient(phone.workspace, 'C1', { phone: '+2348031234567' }),
      stored: ({ id, ...owner }) => owner.findBrovikClient(id, 'C1'),
      expected: { fullName: 'Bola Ade', notes: 'Tall', phone: '+2348031234567' },
    },
  ],
  [
    'client’s measurements',
    {
      // Starts in centimetres. The shop switches to inches and enters 35.4 and 28, while the other
      // phone enters 92 for the hip, still in centimetres. That value arrives last and has to be
      // converted: 92 / 2.54 is about 36.2. The waist stays 28, although the offline phone still
      // held 70.
      create: ({ id, ...owner }) =>
        owner.upsertBrovikClient(id, 'C1', { name: 'Bola', measurements: measured('90', '70') }),
      shop({ workspace, ...phone }) {
        const client = phone.findClient(workspace, 'C1')!;
        phone.chooseUnit(workspace, client, 'inch');
        for (const [label, value] of [
          ['Hip', '35.4'],
          ['Waist', '28'],
        ] as const) {
          phone.enterValue(workspace, client, label, value);
        }
        return phone.saveMeasurementsToClient(workspace, 'C1');
      },
      home({ workspace, ...phone }) {
        phone.enterValue(workspace, phone.findClient(workspace, 'C1')!, 'Hip', '92');
        return phone.saveMeasurementsToClient(workspace, 'C1');
      },
      stored: ({ id, ...owner }) => owner.findBrovikClient(id, 'C1'),
      expected: { measurements: measured('36.2', '28', 'inch') },
    },
  ],
  [
    'business profile',
    {
      // Nothing to create: the phones change the profile of the business that `openBusiness`
      // gives.
      create: async () => {},
      shop(phone) {
        phone.editBusiness(phone.workspace, { businessName: 'Folake & Daughters' });
        return phone.saveBusinessProfileSettings(phone.workspace);
      },
      home: (phone) => phone.editBusiness(phone.workspace, { businessAddress: '14 Marina' }),
      // The address was typed offline, in a form that opened with the old name. Saving it now must
      // leave the shop's new name in place.
      homeLater: (phone) => phone.saveBusinessProfileSettings(phone.workspace),
      stored: ({ id, ...owner }) => owner.getBusinessProfile(id),
      expected: { businessName: 'Folake & Daughters', businessAddress: '14 Marina' },
    },
  ],
  [
    'member of staff',
    {
      create: ({ id, ...owner }) =>
        owner.upsertBrovikStaff('T1', {
          ...{ businessUid: id, name: 'Musa', role: 'Tailor', department: 'cutting' },
        }),
      shop: (phone) => typeMember(phone, { role: 'Cutter' }),
      home: (phone) => typeMember(phone, { phone: '08031234567' }),
      stored: async ({ id, ...owner }) => (await owner.listBrovikStaff(id))[0],
      expected: { role: 'Cutter', phone: '08031234567', department: 'cutting' },
    },
  ],
  [
    'work',
    {
      // The id of the sample work is replaced by one with the business id in it.
      create: ({ id, ...owner }) =>
        owner.upsertBrovikCatalogItem(`W-${id}`, { ...work, tailorUid: id, id: `W-${id}` }),
      shop: (phone) => {
        editWork(phone, { jobTitle: 'White Agbada' });
        return phone.saveCatalogEntry(phone.workspace);
      },
      home: (phone) => editWork(phone, { fabric: 'Cotton' }),
      // The draft was opened before the shop changed the title, so this save must add the fabric
      // and leave the new title alone.
      homeLater: (phone) => phone.saveCatalogEntry(phone.workspace),
      stored: async ({ id, ...owner }) => (await owner.listBrovikCatalog(id))[0],
      expected: { title: 'White Agbada', fabric: 'Cotton' },
    },
  ],
  [
    'listing',
    {
      // Starts with an asking price of 28,000. The shop types its prices as text, and they are
      // expected back as numbers.
      create: ({ id, ...owner }) =>
        owner.upsertMarketListing({
          ...{ ...listing, id: `L-${id}`, sellerUid: id, media: [{ id: 'M1' }] },
          metadata: { askingPrice: 28_000 },
        }),
      shop: async (phone) => {
        editListing(phone, { askingPrice: '35000', minimumPrice: '30000' });
        await phone.saveMarketListing(phone.workspace);
        // Read again after the save, so the toggle works on the listing with its new prices.
        const [stored] = phone.market.of(phone.workspace).marketListings;
        await phone.toggleListingStatus(phone.workspace, stored!);
      },
      home: (phone) => editListing(phone, { description: 'Hand-dyed' }),
      homeLater: (phone) => phone.saveMarketListing(phone.workspace),
      stored: async ({ id, ...owner }) => (await owner.listMarketListingsForSeller(id)).listings[0],
      expected: {
        ...{ askingPrice: 35_000, minimumAcceptablePrice: 30_000, status: 'paused' },
        description: 'Hand-dyed',
      },
    },
  ],
];

/**
 * The sequence is the point of the test. Both phones load the record before anything changes; the
 * offline one changes it first, so it knows nothing of the shop, and yet its change reaches the
 * server last. The first argument is the story's title, which only the test name needs.
 */
async function changeOnBoth(_: string, story: Story): Promise<void> {
  const owner = await openBusiness('Folake Couture');
  await story.create(owner);
  const [shop, home] = [await open(owner), await open(owner)];
  home.setOnline(false);
  await story.home(home);
  await story.shop(shop, owner);
  home.setOnline(true);
  await story.homeLater?.(home);
  // Coming online only starts the sending. Without this wait, the record could be read before the
  // late change is in it.
  await until(home.workspace, () => !home.unsent.of(home.workspace).changes.length);
  expect(await story.stored(owner)).toMatchObject(story.expected);
}

/**
 * `%s` takes the first entry of each row, which is why the story titles are written to finish this
 * sentence.
 */
const title = 'two phones, of which one is offline, change the same %s';

onBothRoads(() => test.each(orderStories)(title, changeOnBoth));

test.each(otherStories)(title, changeOnBoth);

// Both phones belong to the business that receives a request. Only one of them deals with it, and
// the other has to follow.
test('what one phone has dealt with in the Action Center, the other one doesn’t ask about', async () => {
  const [folake, musa] = [
    await openBusiness('Folake Couture'),
    await openBusiness('Arewa Stitches'),
  ];
  const [shop, home] = [await open(folake), await open(folake)];
  const link = { id: `B2B-${musa.id}`, recipient_uid: folake.id, status: 'pending' };
  // The Supabase client reports errors in its result and doesn't throw by itself. Without
  // `throwOnError`, a refused insert would show up only as a wait that never ends well.
  await musa.client.from('brovik_b2b_relationships').insert(link).throwOnError();
  const item = ({ workspace, actionItemsOf }: Phone) => actionItemsOf(workspace)[0];
  await until(shop.workspace, () => item(shop) !== undefined);
  const { id } = item(shop)!;
  // Each status has to reach the other phone before the next is set; otherwise "resolved" could
  // cover up that "seen" never arrived.
  for (const status of ['seen', 'resolved'] as const) {
    shop.setActionItemLifecycle(shop.workspace, id, status);
    await until(home.workspace, () => item(home)?.lifecycleStatus === status);
  }
});
