/*
 * Plays out what happens to clients, handshakes, links between businesses and measurements when
 * several phones work on the same server rows. A test signs up its people, opens a phone for each,
 * often two for one person, acts through the functions gathered in `loadPhone`, and then looks at
 * another phone's slices or at the stored row. What one phone saves reaches the next by way of the
 * server, so a test refreshes or waits with `until` before it reads there. The hard cases are a
 * phone that saves on top of outdated values and two phones that save at once.
 */
import { onBothRoads } from '@/backend/testing/roads';
import { type Person, signUpPerson } from '@/backend/testing/server';
import { until } from '@/backend/testing/waiting';
import { openBusiness, openClient, rowsOf } from '@/backend/testing/workshops';
import { openWorkspacePhone } from '@/backend/testing/workspacePhone';

/**
 * The modules are required when this is called, not imported at the top, so nothing of them is
 * loaded before a phone asks for it. The casts give back the types that `require` loses. All
 * exports land in one object: if two modules export the same name, the one further down wins.
 */
const loadPhone = () => ({
  ...(require('../records/people/clientPhotos') as typeof import('../records/people/clientPhotos')),
  ...(require('@/platform/storage/files') as typeof import('@/platform/storage/files')),
  ...(require('./book/clientBook') as typeof import('./book/clientBook')),
  ...(require('./handshakes/businessHandshakes') as typeof import('./handshakes/businessHandshakes')),
  ...(require('./handshakes/colleagueHandshake') as typeof import('./handshakes/colleagueHandshake')),
  ...(require('./book/colleagues') as typeof import('./book/colleagues')),
  ...(require('../records/people/partnerships') as typeof import('../records/people/partnerships')),
  ...(require('./handshakes/receivedCards') as typeof import('./handshakes/receivedCards')),
  ...(require('./handshakes/tailors') as typeof import('./handshakes/tailors')),
  ...(require('./measurements/fields') as typeof import('./measurements/fields')),
  ...(require('./measurements/ownMeasurements') as typeof import('./measurements/ownMeasurements')),
  ...(require('./measurements/setup') as typeof import('./measurements/setup')),
  ...(require('./measurements/worksheet') as typeof import('./measurements/worksheet')),
});

/**
 * The mode decides what gets loaded: `clientBookLoader`, for one, has no inputs outside a
 * business, so a phone opened as 'individual' doesn't fill its client book.
 */
const open = (person: Person, mode: 'business' | 'individual') =>
  openWorkspacePhone(person, mode, loadPhone);

/**
 * Reads the slice at the moment of the call. Call it again after each change: a list taken earlier
 * doesn't follow, as changes put a new array into the slice.
 */
const clientsOf = ({ clientBook, workspace }: Awaited<ReturnType<typeof open>>) =>
  clientBook.of(workspace).clients;

onBothRoads((mark) => {
  test('two phones of a business change a client side by side', async () => {
    const ann = await signUpPerson('Ann');
    const [shop, home] = [await open(ann, 'business'), await open(ann, 'business')];
    await shop.saveClient(shop.workspace, 'C1', {
      name: 'Bola',
      phone: '+2348031234567',
      notes: 'x',
    });
    await home.workspace.refresh();
    await until(home.workspace, () => clientsOf(home).length === 1);

    const measurements = [
      { label: 'Waist', value: '88' },
      { label: 'Hip', value: '100' },
    ];
    // Without `measuredAfter` this takes the plain way through `clientKind.save`, with no merging
    // of measurements.
    await shop.saveClient(shop.workspace, 'C1', { measurements });
    // This phone doesn't know the measurements.
    await home.saveClient(home.workspace, 'C1', { notes: '', isVip: true });
    await shop.workspace.refresh();
    await until(shop.workspace, () => clientsOf(shop)[0]?.isVip === true);
    // `toMatchObject` wants arrays of equal length, so this also shows that there is exactly one
    // client. The measurements survive because the other phone's save touches only the notes and
    // the VIP mark; an empty note counts as a change too.
    expect(clientsOf(shop)).toMatchObject([
      { fullName: 'Bola', phone: '+2348031234567', notes: '', isVip: true, measurements },
    ]);

    // They measure him at the same moment.
    await home.workspace.refresh();
    // Both phones must start from 88 and 100. Otherwise the merge couldn't tell a value that was
    // typed from one that a phone merely hadn't seen.
    await until(home.workspace, () => clientsOf(home)[0]?.measurements.length === 2);
    shop.enterValue(shop.workspace, clientsOf(shop)[0]!, 'Waist', '90');
    home.enterValue(home.workspace, clientsOf(home)[0]!, 'Hip', '104');
    // Whichever save comes second has to merge over the first. Say the waist is stored first, as
    // 90 and 100: the other phone began at 88 and 100 and typed 104, so only the hip is its own
    // change, and the row ends as 90 and 104. If the row changes between reading and writing, the
    // server answers PT409 and `saveMeasured` reads it again.
    await Promise.all(
      [shop, home].map((phone) => phone.saveMeasurementsToClient(phone.workspace, 'C1')),
    );
    const [row] = await rowsOf(ann, 'brovik_contacts', { id: 'C1' });
    expect(row?.measurements).toMatchObject([{ value: '90' }, { value: '104' }]);

    await home.removeClient(home.workspace, 'C1');
    // This phone still lists C1, so `saveClient` gets past its own check for a missing client, and
    // the refusal comes from the save itself. `keepStored` then passes the error on and has the
    // book load again.
    const late = shop.saveClient(shop.workspace, 'C1', { notes: 'Loose sleeves' });
    await expect(late).rejects.toThrow('deleted on another phone');
    await shop.workspace.refresh();
    await until(shop.workspace, () => clientsOf(shop).length === 0);
  });

  test('a photo is in the row, and on each phone once, in a file', async () => {
    const ann = await signUpPerson('Ann');
    const [shop, home] = [await open(ann, 'business'), await open(ann, 'business')];
    const photo = (content: string) => `data:image/webp;base64,${btoa(content)}`;
    // Saves a picture on one phone and returns where the other one keeps it. The row must hold the
    // whole picture, since a file on the first phone is of no use to the second.
    const snap = async (content: string) => {
      const kept = await shop.keepClientPhoto('C1', photo(content));
      await shop.saveClient(shop.workspace, 'C1', { name: 'Bola', photo: kept });
      const [row] = await rowsOf(ann, 'brovik_contacts', { id: 'C1' });
      expect(row?.photo).toBe(photo(content));
      await home.workspace.refresh();
      return clientsOf(home)[0]!.image;
    };
    const first = await snap('Bola in blue');
    expect(JSON.stringify(clientsOf(home))).not.toContain('data:image');
    expect(await home.files.readText(first)).toBe('Bola in blue');
    const second = await snap('Bola in green');
    // The second load replaces the image in the book, and `take` hands the old and the new images
    // to `dropClientPhotos`. The file of the blue picture has to go then, or each new photo would
    // leave one behind.
    expect([first, second].map(home.files.isReadable)).toEqual([false, true]);
  });

  test('whoever shakes hands and saves a card is in the book once, as the business has them', async () => {
    const [business, client] = [await openBusiness('Folake Couture'), await openClient('Ada Obi')];
    await client.upsertBusinessHandshake(`ASKED-${mark}`, {
      businessUid: business.id,
      clientUid: client.id,
      shopId: business.shopId,
    });
    const tailor = await open(business, 'business');
    const { businessHandshakes, workspace } = tailor;
    // The business has written this client down before accepting the handshake. The shared `uid`
    // is what lets both be recognised as one person.
    await tailor.saveClient(workspace, 'own', {
      name: 'Ada',
      uid: client.id,
      notes: 'Loose sleeves',
    });
    const pending = () => businessHandshakes.of(workspace).pendingClientHandshakes;
    await until(workspace, () => pending().length === 1);
    await tailor.acceptClientHandshake(workspace, pending()[0]!);
    expect(pending()).toEqual([]);

    const card = { senderUid: business.id, shopId: business.shopId };
    await business.upsertBusinessCardInbox(client.id, `ROOM-${mark}`, card);
    const individual = await open(client, 'individual');
    const { tailors } = individual;
    const received = () => tailors.of(individual.workspace).receivedBusinessCards;
    await until(individual.workspace, () => received().length === 1);
    await individual.acceptBusinessCard(individual.workspace, received()[0]!);
    // One business, whichever road led to it.
    await until(individual.workspace, () => received().length === 0);
    expect(tailors.of(individual.workspace).followedBusinesses).toMatchObject([
      { businessName: 'Folake Couture', shopId: business.shopId },
    ]);
    await workspace.refresh();
    // The entry keeps its id and notes, while the name now comes from the client's account: "Ada"
    // has become "Ada Obi".
    expect(clientsOf(tailor)).toMatchObject([
      { id: 'own', fullName: 'Ada Obi', notes: 'Loose sleeves', clientUid: client.id },
    ]);
  });

  test('a list of measurements that was never seen is not replaced', async () => {
    const ann = await signUpPerson('Ann');
    const { workspace, measurementSetup, saveTemplate, shownFields } = await open(ann, 'business');
    // Has to run before the wait below: the refusal is for a phone whose setup hasn't loaded yet.
    await expect(saveTemplate(workspace, [])).rejects.toThrow('Load your measurement setup');
    await until(workspace, () => measurementSetup.of(workspace).hasLoaded);
    await saveTemplate(workspace, shownFields([]).slice(0, 2));
    const other = await open(ann, 'business');
    const template = () => other.measurementSetup.of(other.workspace).measurementTemplate;
    await until(other.workspace, () => template().length === 2);

    // Both change it, and only the first has seen what it replaces.
    await saveTemplate(workspace, shownFields([]).slice(0, 3));
    // This phone last saw two fields while three are stored by now. If the empty list were
    // accepted, it would wipe all three.
    const late = other.saveTemplate(other.workspace, []);
    await expect(late).rejects.toThrow('Measurements changed on another device');
    // No refresh is asked for here: the refused phone has to get the three fields by itself, and
    // only then may its next save go through.
    await until(other.workspace, () => template().length === 3);
    await other.saveTemplate(other.workspace, shownFields([]).slice(1));
  });

  test('a colleague is linked once their business has agreed', async () => {
    const [folake, musa] = [
      await openBusiness('Folake Couture'),
      await openBusiness('Arewa Stitches'),
    ];
    const [shop, other] = [await open(folake, 'business'), await open(musa, 'business')];
    const status = () => shop.linkedBusinesses.of(shop.workspace).b2bStatusText;
    await shop.saveClient(shop.workspace, 'C1', { name: 'Nobody', type: 'Colleague' });
    await shop.sendB2BHandshake(shop.workspace, clientsOf(shop)[0]!);
    // The refusal comes as a text in the slice, not as an error. Read it before the links load
    // again, since `take` in `linkedBusinessesLoader` empties it.
    expect(status()).toMatch('not linked to an authoritative registered T/B profile');

    await shop.saveClient(shop.workspace, 'C1', { name: 'Musa', uid: musa.id });
    await shop.sendB2BHandshake(shop.workspace, clientsOf(shop)[0]!);
    expect(status()).toMatch('B2B handshake sent');
    const [link] = await other.listB2BRelationshipsForBusiness(musa.id);
    expect(link).toMatchObject({ status: 'pending', initiatorUid: folake.id });
    await expect(shop.acceptB2BRelationship(link!.id)).rejects.toThrow('Only the receiving T/B');
    await other.acceptB2BRelationship(link!.id);
    await shop.workspace.refresh();
    // While the link was pending, only the partner's name was kept. `businessColleagues` takes
    // active links alone, so the entry appears after the other side has agreed.
    expect(shop.linkedBusinesses.of(shop.workspace).businessColleagues).toMatchObject([
      { businessName: 'Arewa Stitches', shopId: musa.shopId, isB2BColleague: true },
    ]);
  });

  test('people find their own measurements on their next phone', async () => {
    const ada = await signUpPerson('Ada');
    const { workspace, ownMeasurements, ...phone } = await open(ada, 'individual');
    const [chest] = phone.DEFAULT_MEASUREMENT_FIELDS;
    phone.enterOwnValue(workspace, chest!, '9');
    // Typing 92 passes through 9. The later value must win, also if the first is still on its way.
    phone.enterOwnValue(workspace, chest!, '92');
    await until(workspace, () => !ownMeasurements.of(workspace).individualMeasurementSyncPending);
    const next = await open(ada, 'individual');
    const values = () => next.ownMeasurements.of(next.workspace).individualMeasurements;
    await until(next.workspace, () => values().length > 0);
    expect(values()).toMatchObject([{ label: 'Chest / Bust', value: '92' }]);

    // The first phone doesn't know yet what is entered on the next one.
    const waist = phone.DEFAULT_MEASUREMENT_FIELDS[1]!;
    next.enterOwnValue(next.workspace, waist, '80');
    // Changes the unit and leaves the numbers alone: the waist stays 80, now in inches.
    next.changeOwnMeasurements(next.workspace, () => ({ individualMeasurementUnit: 'inch' }));
    const isSent = ({
      ownMeasurements: own,
      workspace: on,
    }: Pick<typeof next, 'ownMeasurements' | 'workspace'>) =>
      until(on, () => !own.of(on).individualMeasurementSyncPending);
    await isSent(next);
    // Typed in centimetres on a phone that hasn't heard of the new unit. The merge converts it to
    // the stored one: 94 / 2.54 is about 37.
    phone.enterOwnValue(workspace, chest!, '94');
    await isSent({ ownMeasurements, workspace });
    expect(ownMeasurements.of(workspace)).toMatchObject({
      individualMeasurementUnit: 'inch',
      individualMeasurements: [{ value: '37' }, { label: waist.label, value: '80' }],
    });
  });

  test('people keep what two of their phones store at the same moment', async () => {
    const ada = await signUpPerson('Ada');
    const phones = [await open(ada, 'individual'), await open(ada, 'individual')];
    const fields = [...phones[0]!.DEFAULT_MEASUREMENT_FIELDS].slice(0, 4);
    // There are none at first.
    for (const typed of [fields.slice(0, 2), fields.slice(2)]) {
      // Both phones enter a different field before either is waited for, so that their saves can
      // overlap. The first round meets no stored measurements, the second those of the first
      // round.
      for (const [index, phone] of phones.entries()) {
        phone.enterOwnValue(phone.workspace, typed[index]!, '90');
      }
      for (const { workspace, ownMeasurements } of phones) {
        await until(
          workspace,
          () => !ownMeasurements.of(workspace).individualMeasurementSyncPending,
        );
      }
    }
    const [row] = await rowsOf(ada, 'brovik_individual_measurements', {});
    // Two phones with one field in each of two rounds make four. A save that replaced the list
    // instead of merging would leave fewer.
    expect(row?.measurements).toHaveLength(4);
  });
});
