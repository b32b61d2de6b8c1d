import { useCallback, useEffect, useRef, useState } from 'react';
import type { HostAnswer, HostChannel, SentArgs } from '../../../shared/channels';
import { IpcI18nEvent } from '../../../shared/channels/names';
import { hostIpc } from '../../core/host/hostIpc';

/** The same object for as long as its content is the same: a list of arguments is a new one at every rendering. */
export function useSteady<Value>(value: Value): Value {
  const [steady, setSteady] = useState(value);
  if (JSON.stringify(steady) === JSON.stringify(value)) return steady;
  setSteady(value);
  return value;
}

/** Null until the component has mounted. */
export function useIpcSendSync<Channel extends HostChannel<'sendSync'>>(channel: Channel, ...args: SentArgs<Channel>) {
  const [answer, setAnswer] = useState<HostAnswer<Channel> | null>(null);
  const steadyArgs = useSteady(args);
  useEffect(() => setAnswer(hostIpc.sendSync(channel, ...steadyArgs) ?? null), [channel, steadyArgs]);
  return answer;
}

export function useIpcSend<Channel extends HostChannel<'send'>>(channel: Channel, ...args: SentArgs<Channel>): void {
  const steadyArgs = useSteady(args);
  useEffect(() => hostIpc.send(channel, ...steadyArgs), [channel, steadyArgs]);
}

interface Outcome<Data> {
  data: Data | null;
  error: unknown;
  loading: boolean;
}

/** A failure leaves the last data in place. Only the latest request counts. */
export function useIpcInvoke<Channel extends HostChannel<'invoke'>>(channel: Channel, ...args: SentArgs<Channel>) {
  const [outcome, setOutcome] = useState<Outcome<HostAnswer<Channel>>>({ data: null, error: null, loading: true });
  const steadyArgs = useSteady(args);
  const requestCount = useRef(0);

  const ipcInvoke = useCallback(async () => {
    const request = ++requestCount.current;
    const change = (fields: Partial<typeof outcome>) =>
      request === requestCount.current && setOutcome((before) => ({ ...before, ...fields }));
    change({ error: null, loading: true });
    try {
      const data = await hostIpc.invoke(channel, ...steadyArgs);
      console.debug(channel, data);
      change({ data, loading: false });
    } catch (error) {
      console.error(error);
      change({ error, loading: false });
    }
  }, [channel, steadyArgs]);

  useEffect(() => void ipcInvoke(), [ipcInvoke]);
  return { ...outcome, ipcInvoke };
}

function useHostTranslation(key: string): string | null {
  return useIpcSendSync(IpcI18nEvent.getTranslation, key);
}

/** `getTranslation` is a hook: call it while a component renders. */
export const mainProcessTranslationService = { getTranslation: useHostTranslation };
