import { REFRESH_TOKEN } from './app/core/user';

/**
 * Asks for the first page while the framework is still on its way: the home tab for those who signed in before, else the login
 * page. The build writes into index.html which file that is. A phone app has all files, and keeps its session elsewhere.
 */
const page = localStorage.getItem(`CapacitorStorage.${REFRESH_TOKEN}`) ? 'home' : 'login';
const files = document.querySelector<HTMLTemplateElement>(`#${page}-files`);
if (files) document.head.append(files.content);
