import Handlebars from 'handlebars/runtime';
import conferenceFinishTool from './conferenceFinishTool.hbs';
import conferencePanelToolsTemplate from './conferencePanelToolsTemplate.hbs';
import conferenceTool from './conferenceTool.hbs';
import './conferenceTools.css';

// Also for the tools of the call's own window.
Handlebars.registerPartial({ conferenceTool, conferenceFinishTool });

export { conferencePanelToolsTemplate };
