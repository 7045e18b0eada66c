/*
 * Takes one order through its packing film: a handover refused for want of a film, a failed
 * upload, a reopened workspace, a cancelled camera, lost answers and at last a pickup. Each step
 * builds on what the one before left behind, so their order matters.
 */
import { losingAnswers } from '@/backend/testing/losingAnswers';
import { agreeOnOrder } from '@/backend/testing/paidWork';
import { createPhone } from '@/backend/testing/phone';
import { until } from '@/backend/testing/waiting';
import { openBusiness, openClient, rowsOf } from '@/backend/testing/workshops';

/**
 * Typed as the in-memory image library, because the test fills its `nextPicks` in place of a
 * camera.
 */
const loadPhone = () => ({
  ...(require('../openWorkspace') as typeof import('../openWorkspace')),
  ...(require('../orders/orders') as typeof import('../orders/orders')),
  ...(require('../workspace/frame') as typeof import('../workspace/frame')),
  ...(require('./films') as typeof import('./films')),
  ...(require('./handover') as typeof import('./handover')),
  ...(require('@/server/client') as typeof import('@/server/client')),
  ...(require('@/platform/media/imageLibrary') as typeof import('@/platform/media/imageLibrary.memory')),
  uploads: require('@/server/storageUploads') as typeof import('@/server/storageUploads'),
});

test('a film of the packing outlives a failed upload and a restart, and is taken once', async () => {
  const [folake, ada] = [await openBusiness('Folake Couture'), await openClient('Ada Obi')];
  const { id } = await agreeOnOrder(ada, folake, { status: 'ready' });
  const phone = await createPhone(folake, loadPhone);
  const open = async () => {
    const workspace = phone.openWorkspace({ me: folake.id, mode: 'business' });
    await until(workspace, () => phone.ordersLoader.hasLoaded(workspace));
    return workspace;
  };
  const key = phone.packagingKey('order', id);

  const first = await open();
  // Looks the order up anew at each call, since preparing the handover changes it.
  const order = () => phone.orderOf(first, id)!;
  await phone.prepareHandover(first, order());
  await phone.recordHandover(first, order());
  expect(phone.frame.of(first).alert?.title).toBe('Packaging Evidence Required');
  const upload = jest.spyOn(phone.uploads, 'uploadImmutableFile');
  // Fails just the first upload; later calls go through to the real function.
  upload.mockRejectedValueOnce(new Error('Network request failed'));
  const film = { uri: 'data:video/mp4;base64,QSBmaWxt', mime: 'video/mp4', name: '' };
  phone.nextPicks.push({ ...film, size: 6, duration: 1500 });
  expect(await phone.recordPackagingEvidence(first, 'order', order())).toBe(false);
  // The film is kept before its upload begins, so it is still here after the failure.
  expect(phone.keptFilm(first, key)).toMatchObject({ duration: 1500 });
  first.close();

  const second = await open();
  await until(second, () => phone.keptFilm(second, key) !== null);
  const current = phone.orderOf(second, id)!;
  // Whoever wants a new film and cancels the camera attaches none, not even an earlier one.
  phone.rememberStored(second, key, 'earlier');
  // No pick is queued now, so the camera returns nothing. Without `isRetry` the remembered id is
  // not consulted.
  expect(await phone.recordPackagingEvidence(second, 'order', current)).toBe(false);
  // A retry would otherwise attach the made-up id "earlier" and skip the upload.
  phone.films.change(second, { stored: {} });
  const send = () => phone.recordPackagingEvidence(second, 'order', current, true);
  await losingAnswers(/brovik_transaction_evidence/, send);
  expect(await send()).toBe(true);
  // `storeFilm` looks for evidence with the same path before it inserts, so repeated sending
  // leaves one row.
  expect(await rowsOf(folake, 'brovik_transaction_evidence', { order_id: id })).toHaveLength(1);
  // The first time it failed, and the second time it arrived.
  expect(upload).toHaveBeenCalledTimes(2);
  expect(phone.keptFilm(second, key)).toBeNull();
  // The same call that was refused at the start passes, as the order now carries its evidence.
  await phone.recordHandover(second, phone.orderOf(second, id)!, 'pickup');
  expect(await ada.getOrder(id)).toMatchObject({
    handoverStatus: 'pickup_handover',
    packagingEvidenceId: expect.any(String),
  });
  second.close();
  void phone.supabase.realtime.disconnect();
});
