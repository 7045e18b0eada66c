/*
 * Checks who may store, read and replace the evidence films of an order, with both its sides and
 * Eve, who has no part in it. Uploading the file and entering it in the evidence table are two
 * steps, and each is tried by itself.
 */
import {
  type Client,
  openBusiness,
  openClient,
  rowsOf,
  shakeHands,
} from '../../../testing/workshops';

test('each side adds its own films, which nobody replaces or deletes', async () => {
  const [folake, ada, eve] = [
    await openBusiness('Folake Couture'),
    await openClient('Ada Obi'),
    await openClient('Eve'),
  ];
  await shakeHands(ada, folake);
  const order = { businessUid: folake.id, clientUid: ada.id };
  const { id } = await folake.upsertBrovikOrder(`BM-${folake.id}`, order);

  // The folder is the uploader's own unless another is given, and the bucket refuses Ada a folder
  // of Folake's.
  const upload = (by: Client, folder = by.id) =>
    by.client.storage
      .from('brovik-evidence')
      .upload(`${folder}/order/${id}/1.mp4`, Buffer.from('film'));
  expect((await upload(ada, folake.id)).error).not.toBeNull();
  expect((await upload(ada)).error).toBeNull();
  const path = `${ada.id}/order/${id}/1.mp4`;
  // The seller given here is Eve, yet the row read back below has Folake as seller and Ada as
  // buyer, the order's own sides.
  const film = (by: Client, evidence_type: string) =>
    by.client.from('brovik_transaction_evidence').insert({
      ...{ transaction_type: 'order', order_id: id, seller_uid: eve.id, created_by_uid: by.id },
      ...{ evidence_type, storage_path: path, file_hash: 'd41d' },
    });
  expect((await film(folake, 'ic_receipt_opening_video')).error?.message).toMatch(
    'for the other side',
  );
  expect((await film(eve, 'ic_receipt_opening_video')).error).not.toBeNull();
  expect((await film(ada, 'ic_receipt_opening_video')).error).toBeNull();
  expect(await rowsOf(folake, 'brovik_transaction_evidence', { order_id: id })).toMatchObject([
    { seller_uid: folake.id, buyer_uid: ada.id },
  ]);

  const films = ada.client.storage.from('brovik-evidence');
  // Storage gives no error for a file that it doesn't let her remove, just an empty list of
  // removed files.
  expect((await films.remove([path])).data).toEqual([]);
  expect((await films.upload(path, Buffer.from('other'), { upsert: true })).error).not.toBeNull();
  expect(
    (await folake.client.storage.from('brovik-evidence').createSignedUrl(path, 300)).error,
  ).toBeNull();
  expect(
    (await eve.client.storage.from('brovik-evidence').createSignedUrl(path, 300)).error,
  ).not.toBeNull();
});
