/*
 * Enters a call as a client does, with a WebRTC offer over the signalling socket and the server's
 * answer, in order to send arbitrary messages.
 */
import { once } from 'node:events';
import { SignalRequest, SignalResponse } from '@livekit/protocol';
import { RTCPeerConnection } from 'werift';
import type WebSocket from 'ws';

/** Sends messages through a call's data channel, as no phone would, and leaves. */
export async function sendInCall(socket: WebSocket, messages: (string | Buffer)[]): Promise<void> {
  await once(socket, 'open');
  const connection = new RTCPeerConnection({ iceServers: [] });
  const channel = connection.createDataChannel('_reliable');
  // Listens before the offer goes out, so the opening can't be missed.
  const isOpen = new Promise<void>((resolve) => {
    channel.stateChanged.subscribe((state) => state === 'open' && resolve());
  });
  socket.on('message', (data) => {
    const { message } = SignalResponse.fromBinary(data as Buffer);
    if (message.case !== 'answer') return;
    void connection.setRemoteDescription({ type: 'answer', sdp: message.value.sdp });
  });
  // The local description has to be set first, since the offer sent below is read from it.
  await connection.setLocalDescription(await connection.createOffer());
  const value = { type: 'offer', sdp: connection.localDescription?.sdp ?? '' };
  socket.send(new SignalRequest({ message: { case: 'offer', value } }).toBinary());
  await isOpen;
  for (const message of messages) channel.send(message);
  await connection.close();
  socket.close();
}
