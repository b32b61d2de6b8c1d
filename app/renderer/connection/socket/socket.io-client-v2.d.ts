/** The older realtime client ships no types. */
declare module 'socket.io-client-v2' {
  export default function io(address: string, options: object): import('./createWire').Wire;
}
