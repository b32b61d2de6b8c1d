import { useQuery } from '@tanstack/react-query';
import { useEffect } from 'react';
import type { DocumentSettingsDto } from '../../../shared/records';
import { useQueryReports } from '../../connection/query';
import { OMBRA_MODULES } from '../../core/consts';
import { useAppRpc } from '../../core/host';
import { documentSettingsQueries } from './documentSettingsQueries';

/** Listens only while it has a record: with nobody listening, the host routes a link at once instead of waiting. */
function useTransferToHost({ documentSettings }: { documentSettings?: DocumentSettingsDto }): void {
  const { rpc } = useAppRpc();
  useEffect(() => {
    if (!rpc || !documentSettings) return;
    // The host logs what it refuses, and has its own time limit.
    const onData = () => rpc.documentSettings.submit.mutate(documentSettings).catch(() => {});
    const subscription = rpc.documentSettings.onRequest.subscribe(undefined, { onData });
    return () => subscription.unsubscribe();
  }, [rpc, documentSettings]);
}

/** The suite's settings, which it also hands to the host when asked. A failed refresh keeps the last ones. */
export function useDocumentSettings({ onError, enabled = true }: { onError?(error: Error): void; enabled?: boolean }) {
  const { data, isLoading, isError, isSuccess, error } = useQuery({
    ...documentSettingsQueries.settingsQuery(),
    enabled,
  });
  useQueryReports({ error, isLoading }, { onError });
  useTransferToHost({ documentSettings: data });
  const availableServices = (data?.ModuleSettings.ModuleUrls ?? []).filter(
    ({ Name, HasAccess, ShowItem }) => Name === OMBRA_MODULES.CORDO || (HasAccess && ShowItem),
  );
  return { data, availableServices, isLoading, isError, isSuccess, error };
}
