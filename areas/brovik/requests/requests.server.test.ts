/*
 * Plays requests through between the phones of a client and of tailors, and checks what each side
 * finds in its own rows. The first test follows pictures from the picker into a sent request, the
 * second follows an accepted request that its tailor deletes. Their steps build on each other, so
 * the order within a test matters.
 */
import { openTailoring } from '@/backend/testing/tailoringPhones';
import { until } from '@/backend/testing/waiting';
import { changeAsServer, rowsOf } from '@/backend/testing/workshops';

// Phones report here whom they can't reach by push.
jest.spyOn(console, 'log').mockImplementation();

test('a request takes along the pictures that are still being read, and goes to whose card was opened', async () => {
  const { client, folake, musa, ada } = await openTailoring();
  const { workspace, ...phone } = client;
  const measured = [{ label: 'Waist', value: '88' }] as never;
  phone.ownMeasurements.change(workspace, { individualMeasurements: measured });
  phone.chooseTailor(workspace, (await phone.findBusinessProfiles('Folake'))[0]!);
  // Typing another shop's id after choosing Folake must undo that choice. The id is written in
  // small letters with spaces for hyphens, and has to be found all the same.
  phone.loadShopId(workspace, musa.shopId.toLowerCase().replaceAll('-', ' '));
  phone.editRequest(workspace, { garmentType: 'Agbada' });
  const send = () => phone.sendJobRequestToTailor(workspace);
  // Nobody is chosen: the card may be of somebody else.
  await expect(send()).rejects.toThrow('load a tailor first');
  await phone.findTailorById(workspace);
  phone.chooseTailor(workspace, phone.findTailor.of(workspace).tailorResults[0]!);

  phone.nextPicks.push({ uri: 'data:image/png;base64,QQ==', mime: 'image/png', name: 'a.png' });
  // Not awaited, so that the next send meets a picture that is still being read.
  const picking = phone.pickStyles(workspace, 'styleImages');
  await expect(send()).rejects.toThrow('still being prepared');
  await picking;
  await send();
  expect(phone.requestForm.of(workspace).styleImages).toEqual([]);
  expect(await rowsOf(ada, 'brovik_job_requests', {})).toMatchObject([
    { receiver_uid: musa.id, style_references: [{ type: 'image' }] },
  ]);
  expect(await rowsOf(folake, 'brovik_job_requests', {})).toEqual([]);

  // The next picture may be chosen before the sent form is emptied.
  phone.nextPicks.push({ uri: 'data:image/png;base64,QQ==', mime: 'image/png', name: 'b.png' });
  // Starts a pick and empties the form before it ends. If emptying also set `reading` to 0, the
  // end of the pick would leave it at -1.
  const next = phone.pickStyles(workspace, 'styleImages');
  phone.resetRequestForm(workspace);
  await next;
  expect(phone.requestForm.of(workspace).reading).toBe(0);
});

test('an accepted request that the tailor deletes is declined for its client', async () => {
  const { tailor, folake, ada } = await openTailoring();
  const { workspace, ...phone } = tailor;
  const id = `REQ-${ada.id}`;
  await ada.upsertBrovikJobRequest(id, { senderUid: ada.id, receiverUid: folake.id });
  // Sets the accepted state directly, without playing the bargain through.
  await changeAsServer(folake, 'brovik_job_requests', id, {
    ...{ status: 'accepted', workflow_stage: 'technical_confirmed' },
    negotiation_status: 'tailor_accepted',
  });
  await workspace.refresh();
  await until(workspace, () => phone.incomingRequestOf(workspace, id) !== undefined);
  phone.deleteIncomingRequest(workspace, phone.incomingRequestOf(workspace, id)!);
  // Presses the second button of the alert that the deletion has raised.
  phone.frame.of(workspace).alert?.buttons[1]?.onPress?.();
  await until(workspace, () => phone.frame.of(workspace).alert?.title === 'Deleted');
  expect(await rowsOf(folake, 'brovik_job_requests', {})).toEqual([]);
  // The row is gone for the tailor, while the client keeps it as rejected.
  expect(await rowsOf(ada, 'brovik_job_requests', {})).toMatchObject([
    { workflow_stage: 'rejected' },
  ]);
  // An order made from the declined request afterwards must be refused, too.
  const late = folake.upsertBrovikOrder(`BM-${id}`, { businessUid: folake.id, jobRequestId: id });
  await expect(late).rejects.toThrow('declined this request');
});
