import { useState } from 'react';
import type { GalleryPage } from '../../../../ui/GalleryPage';
import { BUTTON_TYPES, Button } from '../basics';
import { List } from '../lists';
import { Box, LONG_TEXT, ManyPeople, PersonContent, Row, samplePeople } from '../samples';
import { DialogDrawer, DialogWrapper, Modal, Tabs } from '.';

const LABELS = ['Seen by', 'Reactions', 'Replies', 'Files', 'Links', 'Pictures', 'Videos'];

function SampleTabs({ count, tabsCount }: { count: number; tabsCount?: number }) {
  const [activeKey, setActiveKey] = useState(0);
  const items = LABELS.slice(0, count).map((label, key) => ({ key, label }));
  return <Tabs items={items} activeKey={activeKey} onChange={setActiveKey} tabsCount={tabsCount} />;
}

function SampleDrawer() {
  const [isVisible, setVisible] = useState(true);
  return (
    <Box width={480} height={300} alignItems="center" justifyContent="center">
      <Button onClick={() => setVisible(true)}>Pinned messages</Button>
      <DialogDrawer isVisible={isVisible} title={LONG_TEXT} onGoBack={() => setVisible(false)}>
        <DialogWrapper.Body>
          <ManyPeople people={samplePeople(20)} />
        </DialogWrapper.Body>
        <DialogWrapper.Footer>
          <Row justifyContent="center" padding={12}>
            Unpin all messages
          </Row>
        </DialogWrapper.Footer>
      </DialogDrawer>
    </Box>
  );
}

function SampleModal() {
  const [isOpen, setOpen] = useState(true);
  return (
    <Modal isOpen={isOpen} onClose={() => setOpen(false)}>
      <Modal.Header>Message details</Modal.Header>
      <SampleTabs count={7} tabsCount={4.6} />
      <Modal.Body>
        <List items={samplePeople(20)} renderItem={(person) => <PersonContent {...person} />} />
      </Modal.Body>
      <Modal.Footer>
        <Button btnType={BUTTON_TYPES.SECONDARY} onClick={() => setOpen(false)}>
          Close
        </Button>
      </Modal.Footer>
    </Modal>
  );
}

export default {
  states: {
    'Tabs: equal and scrolling': () => (
      <Row width={480}>
        <SampleTabs count={3} />
        <SampleTabs count={7} tabsCount={4.6} />
      </Row>
    ),
    Drawer: () => <SampleDrawer />,
  },
  scenes: { modal: () => <SampleModal /> },
} satisfies GalleryPage;
