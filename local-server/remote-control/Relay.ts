/*
 * Passes events between two sockets that have agreed to work as a pair. A socket becomes a seat
 * once its token is accepted; a request joins two seats, the asked one answers, and then commands
 * flow from master to slave. Both seats hold the same pair object, so consent given on one side
 * counts for both, and ending the pair must clear both.
 */
import type { Socket } from 'socket.io';
import { RemoteControlSocketCommand as Command } from '../../app/shared/channels/remoteControlNames';

interface Seat {
  socket: Socket;
  userId: string;
  pair?: Pair;
}

interface Pair {
  master: Seat;
  slave: Seat;
  isAccepted: boolean;
}

/** Pairs two workstations. Input travels one way only, and only after the controlled side has agreed. */
export class Relay {
  private readonly seats = new Set<Seat>();

  constructor(private readonly userIdOf: (token: string) => string | undefined) {}

  serve(socket: Socket): void {
    // Only the first AUTH is heard, and the other handlers are added after it succeeds. A socket
    // with a refused token has to connect anew.
    socket.once(Command.auth, (token) => {
      const userId = this.userIdOf(String(token));
      if (userId) this.admit({ socket, userId });
      else socket.emit(Command.errorMessage, { message: 'Invalid token (401)' });
    });
  }

  private admit(seat: Seat): void {
    this.seats.add(seat);
    seat.socket
      .on(Command.controlRequest, (payload) => this.request(seat, String(payload?.slaveClientId)))
      .on(Command.controlResponse, (payload) => this.respond(seat, payload?.accepted === true))
      .on(Command.controlCommand, (payload) => {
        // Needs consent and the master's seat; any other command is dropped silently.
        if (seat.pair?.isAccepted && seat.pair.master === seat) tellPeer(seat, Command.controlCommand, payload);
      })
      .on(Command.errorMessage, (payload) => tellPeer(seat, Command.errorMessage, payload))
      .on(Command.controlStop, (_payload, acknowledge) => {
        // Either side may stop. The acknowledgement is given even when there was no pair to end.
        part(seat, Command.controlStop, {});
        if (typeof acknowledge === 'function') acknowledge();
      })
      .on('disconnect', () => {
        this.seats.delete(seat);
        part(seat, Command.pairDisconnected);
      })
      .emit(Command.authorized);
  }

  private request(master: Seat, slaveId: string): void {
    // A user may have several seats. The one admitted last is asked, and never the asker's own, so
    // a user can reach another workstation of theirs.
    const slave = [...this.seats].findLast((seat) => seat.userId === slaveId && seat !== master);
    if (!slave || slave.pair || master.pair) {
      master.socket.emit(Command.errorMessage, { message: slave ? 'Client busy!' : 'Client not found!' });
      return;
    }
    // Both seats are taken from the request on, not from the consent, so a third one hears "busy"
    // while the answer is pending.
    master.pair = { master, slave, isAccepted: false };
    slave.pair = master.pair;
    slave.socket.emit(Command.controlRequest, { masterClientId: master.userId });
  }

  private respond(seat: Seat, accepted: boolean): void {
    // Only the asked side can answer, and once it has accepted, further answers are ignored.
    if (seat.pair?.slave !== seat || seat.pair.isAccepted) return;
    seat.pair.isAccepted = accepted;
    // A refusal is sent as the last word of a pair that ends with it, which frees both seats for
    // new requests.
    (accepted ? tellPeer : part)(seat, Command.controlResponse, { accepted });
  }
}

function peerOf(seat: Seat): Seat | undefined {
  return seat.pair?.master === seat ? seat.pair.slave : seat.pair?.master;
}

function tellPeer(seat: Seat, event: string, ...values: unknown[]): void {
  peerOf(seat)?.socket.emit(event, ...values);
}

/** Ends the pair, with a last word to the peer. */
function part(seat: Seat, event: string, ...values: unknown[]): void {
  // Has to come before the clearing, as the peer is found through the pair.
  tellPeer(seat, event, ...values);
  // The list of both sides is complete before the loop starts, so clearing one does not lose the
  // other.
  for (const side of [peerOf(seat), seat]) if (side) side.pair = undefined;
}
