import { losingAnswers } from '@/backend/testing/losingAnswers';
import { createPhone } from '@/backend/testing/phone';
import { onBothRoads } from '@/backend/testing/roads';
import {
  type Client,
  changeAsServer,
  openBusiness,
  openClient,
  rowsOf,
  shakeHands,
} from '@/backend/testing/workshops';
import type { Fields } from '@/base/fields';

const loadPhone = () => ({
  ...(require('./openWorkspace') as typeof import('./openWorkspace')),
  ...(require('./clients/handshakes/businessHandshakes') as typeof import('./clients/handshakes/businessHandshakes')),
  ...(require('./clients/handshakes/findTailor') as typeof import('./clients/handshakes/findTailor')),
  ...(require('./clients/measurements/ownMeasurements') as typeof import('./clients/measurements/ownMeasurements')),
  ...(require('./proof/ratings') as typeof import('./proof/ratings')),
  ...(require('./records/proof/ratings') as typeof import('./records/proof/ratings')),
  ...(require('./requests/requestForm') as typeof import('./requests/requestForm')),
  ...(require('./requests/sendRequest') as typeof import('./requests/sendRequest')),
  ...(require('./showcase/purchases/purchaseRequest') as typeof import('./showcase/purchases/purchaseRequest')),
  ...(require('./workspace/frame') as typeof import('./workspace/frame')),
  ...(require('@/server/client') as typeof import('@/server/client')),
});

// They tell of the lost answers, and of people without a phone.
jest.spyOn(console, 'warn').mockImplementation();
jest.spyOn(console, 'log').mockImplementation();

const ends: (() => void)[] = [];
afterAll(() => {
  for (const end of ends) end();
});

async function open(person: Client, mode: 'business' | 'individual') {
  const phone = await createPhone(person, loadPhone);
  const workspace = phone.openWorkspace({ me: person.id, mode });
  ends.push(workspace.close, () => void phone.supabase.realtime.disconnect());
  return { ...phone, workspace };
}

async function openAll() {
  const [folake, musa, ada] = [
    await openBusiness('Folake Couture'),
    await openBusiness('Arewa Stitches'),
    await openClient('Ada Obi'),
  ];
  const [tailor, client] = [await open(folake, 'business'), await open(ada, 'individual')];
  const listing = await folake.upsertMarketListing({
    ...{ id: `MKT-${folake.id}-1`, sellerUid: folake.id, title: 'Adire Gown', quantity: 1 },
    ...{ pricingMode: 'fixed', metadata: { askingPrice: 200 } },
  });
  return { folake, musa, ada, tailor, client, listing };
}

type All = Awaited<ReturnType<typeof openAll>>;

interface Case {
  what: string;
  /** Whose answers get lost. */
  of: RegExp;
  begin?: (all: All) => unknown;
  send: (all: All) => Promise<unknown>;
  /** What the person does before they send again. */
  goOn?: (all: All) => unknown;
  /** What the server has in the end. */
  rows: (all: All) => Promise<Fields[]>;
  expected: (all: All) => Fields[];
  /** What the person reads then. */
  shows?: (all: All) => boolean;
}

const requests = /brovik_job_requests|job-request-create/;

const jobRequest = {
  of: requests,
  begin({ client: { workspace, ...phone }, folake }: All) {
    phone.ownMeasurements.change(workspace, {
      individualMeasurements: [{ label: 'Waist', value: '88' }] as never,
    });
    phone.findTailor.change(workspace, { foundTailor: { ownerUid: folake.id } as never });
    phone.editRequest(workspace, { garmentType: 'Agbada', pieces: 1 });
  },
  send: ({ client }: All) => client.sendJobRequestToTailor(client.workspace).catch(() => {}),
  rows: ({ ada }: All) => rowsOf(ada, 'brovik_job_requests', {}),
};

const purchase = {
  of: requests,
  send: ({ client, listing }: All) => client.submitPurchaseInterest(client.workspace, listing),
  rows: jobRequest.rows,
};

const rating = {
  of: /brovik_submit_job_rating/,
  async begin({ folake, ada }: All) {
    const order = { id: `BM-${folake.id}`, clientUid: ada.id, status: 'ready', totalAmount: 100 };
    await shakeHands(ada, folake);
    await folake.upsertBrovikOrder(order.id, order);
    await changeAsServer(folake, 'brovik_orders', order.id, { status: 'delivered' });
  },
  send: ({ client, folake }: All, overallRating = 4) => {
    const order = { id: `BM-${folake.id}` } as never;
    return client.submitJobRating(client.workspace, order, { overallRating }).catch(() => {});
  },
  rows: ({ client }: All) => client.listMyBrovikJobRatings(),
};

const cases: Case[] = [
  {
    what: 'a rating',
    ...rating,
    expected: () => [{ overallRating: 4 }],
    shows: ({ client }) => client.frame.of(client.workspace).alert?.title === 'Rating Submitted',
  },
  {
    what: 'a handshake that the business accepts',
    of: /brovik_business_handshakes/,
    begin: ({ folake, ada }) =>
      ada.upsertBusinessHandshake(`BHI-${ada.id}`, { businessUid: folake.id, clientUid: ada.id }),
    async send({ tailor, folake }) {
      const [asked] = await folake.listPendingBusinessHandshakes(folake.id);
      if (asked) await tailor.acceptClientHandshake(tailor.workspace, asked);
    },
    rows: async ({ folake, ada }) => [
      ...(await rowsOf(folake, 'brovik_contacts', {})),
      ...(await rowsOf(ada, 'brovik_following_businesses', {})),
    ],
    expected: ({ folake, ada }) => [
      { uid: ada.id, name: 'Ada Obi' },
      { business_uid: folake.id, business_name: 'Folake Couture' },
    ],
  },
  {
    what: 'a request to a tailor',
    ...jobRequest,
    expected: ({ folake }) => [{ receiver_uid: folake.id, garment_type: 'Agbada' }],
  },
  {
    what: 'a request that was changed before it was sent again',
    ...jobRequest,
    goOn: ({ client }) => client.editRequest(client.workspace, { pieces: 3 }),
    expected: ({ folake }) => [{ receiver_uid: folake.id, pieces: 3 }],
  },
  {
    what: 'a request that then goes to another tailor',
    ...jobRequest,
    goOn: ({ client, musa }) =>
      client.findTailor.change(client.workspace, { foundTailor: { ownerUid: musa.id } as never }),
    expected: ({ musa }) => [{ receiver_uid: musa.id, garment_type: 'Agbada' }],
  },
  {
    what: 'a request that the client has deleted meanwhile',
    ...jobRequest,
    async goOn({ ada }) {
      const [request] = await rowsOf(ada, 'brovik_job_requests', {});
      await ada.deleteBrovikJobRequest(String(request?.id));
    },
    expected: () => [],
  },
  {
    what: 'a purchase that is to be delivered after all',
    ...purchase,
    goOn: ({ client }) =>
      client.purchaseChoices.change(client.workspace, {
        deliveryMethod: 'delivery',
        deliveryAddress: '14 Marina',
      }),
    expected: () => [{ payload: expect.objectContaining({ marketDeliveryAddress: '14 Marina' }) }],
  },
];

onBothRoads(() => {
  test.each(cases)('done once, though its answer was lost: $what', async (each) => {
    const all = await openAll();
    await each.begin?.(all);
    await losingAnswers(each.of, () => each.send(all));
    await each.goOn?.(all);
    await each.send(all);
    const rows = await each.rows(all);
    expect(rows).toMatchObject(each.expected(all));
    expect(rows).toHaveLength(each.expected(all).length);
    expect(each.shows?.(all)).not.toBe(false);
  });
});
