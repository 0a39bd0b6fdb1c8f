// Exports an empty object, so requiring it succeeds and brings nothing.
module.exports = {};
