import { useEffect, useRef } from 'react';
import { type ConferenceModel, callManager } from '../../call-engine';
import { ConferencePanelView } from '../../calls';
import { useChannelEvent } from '../../components/islands';
import styles from './CallTools.module.css';

function Panel({ conference }: { conference: ConferenceModel }) {
  const place = useRef<HTMLDivElement>(null);
  useEffect(() => {
    const panel = new ConferencePanelView({ model: callManager.conferenceState, conference, hasNoMenu: true });
    place.current?.append(panel.render().el);
    return () => void panel.remove();
  }, [conference]);
  return <div ref={place} className={styles.tools} />;
}

/** The main tools of the call that runs, if one does, in the width of the strip. A service covers the rest of the page. */
export function CallTools() {
  useChannelEvent({ channel: 'call-radio', event: 'change' });
  const { conference } = callManager;
  return conference && <Panel conference={conference} />;
}
