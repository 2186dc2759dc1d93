// The app talks to the address it was loaded from; what the server answers is passed on to it.
const target = `http://localhost:${process.env.STAND_IN}`;

export default Object.fromEntries(['/orbek', '/push', '/api'].map((path) => [path, { target, ws: path === '/push' }]));
